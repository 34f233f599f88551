namespace Kelmo.Engine;

/// <summary>Packed data is not what its reader expects. The only exception that readers of assets throw.</summary>
public class AssetFormatException(string message) : Exception(message);
