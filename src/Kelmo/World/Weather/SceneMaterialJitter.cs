using Kelmo.Engine;

namespace Kelmo;

/// <summary>Makes copies of one thing differ in a value of their common material.</summary>
public class SceneMaterialJitter : Singleton<SceneMaterialJitter>
{
    /// <summary>Each copy gets a value of its own.</summary>
    /// <param name="objectName">The copies are its children, and show nothing but the one material.</param>
    public void ApplyRandomFloat(string? objectName, string? materialName, string property, float minimum, float maximum)
    {
        if (objectName == null || SceneObject.Find(objectName) is not { } parent)
            return;
        var (values, id) = (new PropertyBlock(), Shader.PropertyId(property));
        for (var i = 0; i < parent.Transform.ChildCount; i++)
        {
            var renderer = parent.Transform.GetChild(i).FindComponent<MeshRenderer>();
            if (renderer == null || renderer.SharedMaterials is not [{ } material] || material.Name != materialName)
                continue;
            renderer.GetPropertyBlock(values);
            values.SetFloat(id, float.Lerp(minimum, maximum, Random.Shared.NextSingle()));
            renderer.SetPropertyBlock(values);
        }
    }
}
