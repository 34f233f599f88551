namespace Kelmo.Engine;

/// <summary>The files that assets were made of. Who keeps the files knows whether others have taken their place.</summary>
public interface IAssetOrigin
{
    bool IsCurrent { get; }
}
