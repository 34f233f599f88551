namespace Kelmo.Engine;

/// <summary>Members of an input field for the program itself; scripts do not see them.</summary>
public static class InputFieldHost
{
    extension(InputField entry)
    {
        /// <summary>Hears the text when editing ends, cancelled or not.</summary>
        public ValueEvent<string>? EditEnded => entry.EndEdit;

        /// <summary>Hears the text when the return key ends the edit.</summary>
        public ValueEvent<string>? TextSubmitted => entry.Submitted;
    }
}
