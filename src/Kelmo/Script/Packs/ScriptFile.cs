namespace Kelmo;

/// <summary>One script of a pack: its path inside it, and where its bytes lie in the pack's file.</summary>
readonly record struct ScriptFile(ScriptPack Pack, string Path, long Offset, int Length);
