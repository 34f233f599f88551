namespace Kelmo;

/// <summary>What the model cache keeps. Models use the last one and the animations.</summary>
public enum ModelResourceType
{
    MaterialType = 0,
    TextureType = 1,
    AnimationType = 2,
    NodeAssetType = 3,
    MeshType = 4,
    ObjectType = 5,
}
