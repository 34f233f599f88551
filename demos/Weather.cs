/*
 * Shows the village under rain and snow in turn, with pictures and shaders read from a game
 * package. Build sets the folders, reads the resource index and the shaders, builds the village,
 * and only then changes its ground materials, which it finds by name. From there Changes runs the
 * weather through the shared rain and snow managers.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>The pictures and meshes of rain and snow come from a packed game.</summary>
public sealed class Weather : Demo
{
    public override string Summary =>
        "rain with gusts and lightning over the village, then snow; after ./pack game out/game, with --package out/game/package";

    public override void Build()
    {
        // Both roots are set before Init and the shader bundle, which read the package.
        ClientPaths.StreamingAssetsRoot = Application.PackagePath;
        ClientPaths.PersistentRoot = Application.PersistentPath;
        ResourceIndexManager.Current.Init();
        SceneBundleLoader.Current.LoadShaderBundle();
        new Village().Build();
        SoakGround();
        new SceneObject("Weather").AddComponent<Changes>();
    }

    /// <summary>No part of the client says which materials of a scene become wet in the rain.</summary>
    static void SoakGround()
    {
        foreach (var name in new[] { "Grass", "Square" })
        {
            var material = SceneObject.Find(name)!.FindComponent<MeshRenderer>()!.SharedMaterial!;
            // If the package has no such shader, the material keeps its own and is registered all
            // the same.
            material.Shader = ShaderRegistry.Current.FindShader("Scene/Ground") ?? material.Shader;
            RainManager.Current.RegisterWetMaterial(name, material);
        }
    }

    /// <summary>Half a minute of rain, half a minute of snow.</summary>
    public sealed class Changes : ScriptComponent
    {
        const float Seconds = 30;

        float next;
        /// <summary>
        /// Starts as true because the first frame flips it: rain comes first, snow at about 30
        /// seconds, rain again at about 60.
        /// </summary>
        bool snows = true;

        protected override void OnFrame()
        {
            // Stands before the early return, since it has to run each frame and not only when the
            // weather changes.
            BatchManager.Current.Update();
            if (GameClock.Time < next)
                return;
            next = GameClock.Time + Seconds;
            snows = !snows;
            // Fetched anew at each change and not kept in fields, because the turn to rain
            // releases the snow manager.
            var (rain, snow) = (RainManager.Current, SnowManager.Current);
            if (snows)
            {
                rain.StopRain();
                snow.SetIntensityParams(true, 6, 6, 4);
                snow.CreateSnowCamera(30, 5, 80, 0, 0, 0, 0);
                snow.StartSnow();
                return;
            }

            SnowManager.Release();
            rain.SetIntensityParams(true, 0, 12, 5, 4);
            rain.SetLightningParams(true, 9, 0.8f, 1);
            rain.StartRain();
        }
    }
}
