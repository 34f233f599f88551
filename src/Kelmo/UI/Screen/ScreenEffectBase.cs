using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A quad over the whole screen, before the UI's camera, whose look is up to a script. There is one of it, and its functions
/// get the script's own table.
/// </summary>
public sealed class ScreenEffectBase : ScriptComponent
{
    const float Distance = 1;

    static readonly ClientValue<Shape> shape = new(static () => new Shape());

    LuaTableRef? self;
    LuaFunctionRef? onPreRender;
    LuaFunctionRef? onEnable;
    LuaFunctionRef? onDisable;
    LuaFunctionRef? onDestroy;
    LuaFunctionRef? onPostRender;
    LuaFunctionRef? onUpdate;
    LuaFunctionRef? onLateUpdate;

    /// <summary>Takes the script's material.</summary>
    public static Renderer? render
    {
        get => shape.Value.Renderer.OrNull();
        set => shape.Value.Renderer = value;
    }

    public static Mesh? mesh
    {
        get => shape.Value.Mesh.OrNull();
        set => shape.Value.Mesh = value;
    }

    /// <summary>Shows the quad. Called again, it replaces table and functions and follows the size of the screen.</summary>
    public static ScreenEffectBase? Play(
        LuaTableRef? self, LuaFunctionRef? onPreRender, LuaFunctionRef? onEnable, LuaFunctionRef? onDisable,
        LuaFunctionRef? onDestroy, LuaFunctionRef? onPostRender, LuaFunctionRef? onUpdate, LuaFunctionRef? onLateUpdate)
    {
        if (UIRoot.Current.GetCameraObject().OrNull()?.FindComponent<Camera>() is not { } eye)
            return null;
        var effect = eye.SceneObject.FindOrAdd<ScreenEffectBase>();
        (effect.self, effect.onPreRender, effect.onEnable) = (self, onPreRender, onEnable);
        (effect.onDisable, effect.onDestroy, effect.onPostRender) = (onDisable, onDestroy, onPostRender);
        (effect.onUpdate, effect.onLateUpdate) = (onUpdate, onLateUpdate);
        shape.Value.Cover(eye);
        effect.Enabled = true;
        effect.Tell(onEnable);
        return effect;
    }

    /// <summary>From now on the script hears nothing; the quad stays.</summary>
    public void ReleaseAll()
    {
        self?.Dispose();
        ScriptCalls.Release(onPreRender, onEnable, onDisable, onDestroy, onPostRender, onUpdate, onLateUpdate);
        (self, onPreRender, onEnable, onDisable) = (null, null, null, null);
        (onDestroy, onPostRender, onUpdate, onLateUpdate) = (null, null, null, null);
    }

    protected override void OnFrame() => Tell(onUpdate);

    protected override void OnLate() => Tell(onLateUpdate);

    protected override void OnBeforeRender() => Tell(onPreRender);

    protected override void OnAfterRender() => Tell(onPostRender);

    protected override void OnDisabled()
    {
        shape.Value.Hide();
        Tell(onDisable);
    }

    protected override void OnDestroyed()
    {
        Tell(onDestroy);
        ReleaseAll();
    }

    void Tell(LuaFunctionRef? function) => function.Run(self);

    /// <summary>The quad, which stays through every change of scene.</summary>
    sealed class Shape
    {
        static readonly (int X, int Y)[] Corners = [(0, 0), (0, 1), (1, 1), (1, 1), (1, 0), (0, 0)];

        SceneObject? quad;

        public Renderer? Renderer { get; set; }

        public Mesh? Mesh { get; set; }

        public void Cover(Camera eye)
        {
            if (quad == null)
                Make();
            Place(quad!);
            quad!.SetActive(true);
            if (Mesh == null)
                return;
            Mesh.Vertices = [.. Corners.Select(corner => eye.ViewportToWorld(new Vector3(corner.X, corner.Y, Distance)))];
            Mesh.SetUvs(0, (Vector2[])[.. Corners.Select(static corner => new Vector2(corner.X, corner.Y))]);
            Mesh.Triangles = [0, 1, 2, 3, 4, 5];
            Mesh.RecalculateBounds();
        }

        public void Hide()
        {
            if (quad != null)
                quad.SetActive(false);
        }

        /// <summary>A script may have moved it, or put it below something that ends with its scene.</summary>
        static void Place(SceneObject quad)
        {
            quad.Transform.SetParent(null, false);
            EngineObject.Keep(quad);
            quad.Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
            quad.Transform.LocalScale = Vector3.One;
        }

        void Make()
        {
            quad = new SceneObject("Screen quad", typeof(MeshFilter), typeof(MeshRenderer))
            {
                Layer = GameDefines.Current.LayerUI2,
            };
            Mesh = new Mesh { Name = "Screen quad" };
            quad.FindComponent<MeshFilter>()!.SharedMesh = Mesh;
            Renderer = quad.FindComponent<MeshRenderer>();
        }
    }
}
