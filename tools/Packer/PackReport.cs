namespace Kelmo.Packer;

/// <param name="Made">How many files were made anew.</param>
/// <param name="Warnings">What looks wrong in the game's files but may be meant, also in those that were not packed again.</param>
internal sealed record PackReport(int Made, int All, string[] Warnings);
