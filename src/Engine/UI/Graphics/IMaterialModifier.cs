namespace Kelmo.Engine;

/// <summary>Replaces the material with which the graphic of its object is drawn.</summary>
public interface IMaterialModifier
{
    Material? ModifiedMaterial(Material? material);
}
