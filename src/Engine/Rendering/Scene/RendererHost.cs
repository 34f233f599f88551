namespace Kelmo.Engine;

/// <summary>Members of a renderer for the program itself; scripts do not see them.</summary>
public static class RendererHost
{
    extension(Renderer renderer)
    {
        /// <summary>Not drawn for now, whether it is switched on or not.</summary>
        public bool IsLeftOut
        {
            get => renderer.IsLeftOut;
            set => renderer.IsLeftOut = value;
        }

        /// <summary>It is the picture of a shadow, and throws none.</summary>
        public bool IsShadow
        {
            get => renderer.IsShadow;
            set => renderer.IsShadow = value;
        }
    }
}
