using Kelmo.Engine;

namespace Kelmo;

/// <summary>Ten meshes to choose from, each of many drops, flakes or splashes, and the material that all of them wear.</summary>
sealed class WeatherPieces
{
    const int Kinds = 10;

    readonly string name;
    readonly Mesh?[] meshes = new Mesh?[Kinds];
    readonly Material material;

    /// <param name="bundle">Has the texture under the name, and the meshes under the name with a number.</param>
    public WeatherPieces(WWWLoader bundle, string name, string shader)
    {
        this.name = name;
        for (var i = 0; i < Kinds; i++)
            meshes[i] = bundle.LoadAsset(name + i, typeof(Mesh)) as Mesh;
        material = MakeMaterial(bundle, name, shader);
    }

    public static Material MakeMaterial(WWWLoader bundle, string texture, string shader) =>
        new(ScreenShaders.Find(shader)) { MainTexture = bundle.LoadAsset(texture, typeof(Texture2D)) as Texture };

    public MeshFilter Make(Transform parent, int number)
    {
        var made = new SceneObject(name, typeof(MeshFilter), typeof(MeshRenderer)) { Layer = GameDefines.Current.LayerWeather };
        made.Transform.SetParent(parent, false);
        made.FindComponent<MeshRenderer>()!.SharedMaterial = material;
        var piece = made.FindComponent<MeshFilter>()!;
        piece.SharedMesh = meshes[number % Kinds];
        return piece;
    }

    public void Change(MeshFilter piece) => piece.SharedMesh = meshes[Random.Shared.Next(Kinds)];
}
