namespace Kelmo;

public partial class TerrainHelper
{
    /// <summary>Nobody looks at these files.</summary>
    public void AddResourceToCheck(string name)
    {
    }
}
