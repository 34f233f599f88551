/*
 * Renders a depth map from an orthographic camera at the light's place, then blits the picture
 * with a material that gets this map, the scene's depth and the matrix between them. Follow only
 * stores the settings; each Draw places the camera afresh, so the light moves with the entity. The
 * camera is made at the first Draw and kept, while the map is borrowed for one Draw.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Darkens what the main role hides from a light that goes with an entity.</summary>
sealed class ShadowMapPass : PicturePass
{
    const int SmallestMap = 16, LargestMap = 4096;

    /// <summary>Metres behind the entity.</summary>
    const int Beyond = 15;

    static readonly int Depth = Shader.PropertyId("_Depth");
    static readonly int Map = Shader.PropertyId("_Map");
    static readonly int ToMap = Shader.PropertyId("_ToMap");
    static readonly int Light = Shader.PropertyId("_Light");

    Camera? light;
    HeldEntity target;
    Vector3 offset;
    float strength;
    float reach;
    int side;

    internal override int Order => 5;

    /// <summary>
    /// Place uses the root and the living entity unchecked, so Draw relies on this being true.
    /// </summary>
    internal override bool IsNeeded => target.Root != null;

    /// <param name="offset">Of the light from the entity's middle.</param>
    /// <param name="side">Of the map, in pixels.</param>
    /// <param name="reach">Metres around the entity; 0 chooses them by its size.</param>
    internal void Follow(SceneEntity target, Vector3 offset, float strength, int side, float reach)
    {
        (this.target, this.offset, this.strength) = (new HeldEntity(target), offset, strength);
        (this.side, this.reach) = (Math.Clamp(side, SmallestMap, LargestMap), reach);
    }

    /// <summary>
    /// Null matches while no living entity is held.
    /// </summary>
    internal bool Follows(SceneEntity? entity) => target.Living == entity;

    protected override void OnDestroyed()
    {
        // The camera sits on a scene object of its own, which would otherwise outlive the pass.
        if (light != null)
            EngineObject.DestroyNow(light.SceneObject);
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (light == null)
            light = MakeLight();
        Place(light);
        var map = RenderTexture.GetTemporary(side, side, 24, RenderFormat.Depth);
        map.FilterMode = FilterMode.Point;
        light.SetTargetBuffers(default(RenderBuffer), map.DepthBuffer);
        light.Render();
        // Lets go of the map before it returns to the pool, where others may take it.
        light.TargetTexture = null;
        material.SetTexture(Depth, Stack.Depth);
        material.SetTexture(Map, map);
        material.SetMatrix(ToMap, light.ProjectionMatrix * light.WorldToCameraMatrix);
        // Negated, the direction points from the entity back to the light.
        material.SetVector(Light, new Vector4(-light.Transform.Forward, strength));
        Graphics.Blit(source, destination, material, 0);
        RenderTexture.ReleaseTemporary(map);
    }

    void Place(Camera light)
    {
        var entity = target.Living!;
        var middle = target.Root!.Position + new Vector3(0, entity.GetHeight() * 0.5f, 0);
        light.Transform.Position = middle + offset;
        light.Transform.LookAt(middle);
        light.OrthographicSize = reach > 0 ? reach : entity.GetMaxExtent() + 2;
        // The length loses its fraction: offset (0, 10, 5) is about 11.18 long, so the far plane
        // lies at 11 + 15 = 26.
        light.FarClip = (int)offset.Length() + Beyond;
        // A followed entity outside this layer casts nothing.
        light.CullingMask = 1 << GameDefines.Current.LayerMainRole;
    }

    static Camera MakeLight()
    {
        var light = new SceneObject("Shadow map").AddComponent<Camera>();
        (light.Enabled, light.Orthographic, light.Aspect) = (false, true, 1);
        (light.NearClip, light.ClearMode) = (0.1f, ClearMode.Depth);
        light.SetReplacementShader(ScreenShaders.WhiteShape, "");
        return light;
    }
}
