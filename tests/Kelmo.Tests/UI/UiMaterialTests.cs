/*
 * Tests the components that give a UI graphic a special material. Each test builds graphics under
 * a shared stage object, mostly through the Lua function graphic, then switches effects on and off
 * and looks at the graphic's material or at the mesh after a frame. Two rules run through them:
 * graphics with the same effect share one material, and the effect switched last decides what a
 * graphic shows.
 */
using System.Numerics;
using Kelmo.Engine;
using UILib;

namespace Kelmo.Tests;

public sealed class UiMaterialTests : PanelWorld
{
    readonly SceneObject stage = new("stage", typeof(UiRect));

    public UiMaterialTests()
    {
        stage.Transform.SetParent(UIRoot.Current.GetLayerObject(4)!.Transform, false);
        Scripts.SetGlobal("stage", stage);
        Run("""
            function graphic(class)
                local object = Engine.SceneObject.New('graphic')
                object:AddComponent(Engine.UiRect.BoundType()):SetParent(stage.Transform, false)
                return object:AddComponent(UILib[class].BoundType())
            end
            """);
    }

    public override void Dispose()
    {
        EngineObject.Destroy(stage);
        base.Dispose();
    }

    [Fact]
    public void All_graphics_of_an_effect_share_its_material_and_get_their_look_back()
    {
        // SetScale writes to the component and to the shared material, while setting the field
        // scale changes the component alone; hence second.scale is 0.25 and the material stays at
        // 0.5. DestroyNow on the shared material must leave it usable, since both graphics still
        // depend on it. Switching one effect off gives back the usual material of that graphic
        // only. A component that has been replaced by another effect must not reset the graphic
        // when it is destroyed. SetEnabled also works on a hidden object, and its last call
        // decides what appears when the object is shown again.
        Run("""
            local class = UI.PostUIDiscolorMaterial.BoundType()
            one, two = graphic('Image'), graphic('Text')
            local usual = one.Material
            local first, second = one.SceneObject:AddComponent(class), two.SceneObject:AddComponent(class)
            shared = one.Material
            assert(shared ~= usual and two.Material == shared)
            Engine.EngineObject.DestroyNow(shared, true)
            first:SetScale(0.5)
            assert(first.scale == 0.5 and second.scale == 0 and shared:GetFloat('_Scale') == 0.5)
            second.scale = 0.25
            assert(second.scale == 0.25 and shared:GetFloat('_Scale') == 0.5)
            first:SetEnabled(false)
            assert(one.Material == usual and two.Material == shared)
            first:SetEnabled(true)
            assert(one.Material == shared and shared:GetFloat('_Scale') == 0.5)

            -- Who took over keeps what he has.
            one.SceneObject:AddComponent(UI.PostUIGrayMaterial.BoundType())
            Engine.EngineObject.DestroyNow(first)
            assert(one.Material ~= usual and one.Material ~= shared)
            Engine.EngineObject.DestroyNow(second)
            assert(two.Material == usual)

            -- The same while nobody sees it.
            two.SceneObject:SetActive(false)
            local hidden = two.SceneObject:AddComponent(class)
            hidden:SetEnabled(true)
            assert(two.Material == shared)
            Engine.EngineObject.DestroyNow(hidden)
            assert(two.Material == usual)

            -- What was said last counts once it is seen.
            hidden = two.SceneObject:AddComponent(class)
            local grey = two.SceneObject:AddComponent(UI.PostUIGrayMaterial.BoundType())
            hidden:SetEnabled(true)
            two.SceneObject:SetActive(true)
            assert(two.Material == shared)
            two.SceneObject:SetActive(false)
            two.SceneObject:AddComponent(UI.PostUILinearDodgeMaterial.BoundType()):SetEnabled(false)
            two.SceneObject:SetActive(true)
            assert(two.Material == usual)

            -- Copies look like that, too.
            assert(Engine.EngineObject.Copy(two).Material == usual)
            first = one.SceneObject:FindComponent(UI.PostUIGrayMaterial.BoundType())
            local copy = Engine.EngineObject.Copy(first)
            one = copy.SceneObject:FindComponent(UILib.Image.BoundType())
            assert(one.Material ~= usual)
            copy:SetEnabled(false)
            assert(one.Material == usual)
            """);
    }

    /// <summary>Glass needs room around each character, and others would show what lies there in the texture.</summary>
    [Fact]
    public void Effects_may_follow_each_other_within_one_frame()
    {
        Run("text = graphic('Text')");
        var text = Get<UILib.Text>("text");
        (text.Font, text.Text) = (Manager.FindDefaultFont(), "a");
        var plain = Width();
        // Off and on again within one frame must end as on, so the next measurement sees the
        // glass.
        Run("""
            glass = text.SceneObject:AddComponent(UI.PostUIFrostedGlassMaterial.BoundType())
            glass:SetEnabled(false)
            glass:SetEnabled(true)
            """);
        // The glass makes the mesh 16 units wider than the bare letter. When grey takes over, this
        // extra room has to go again, and it returns with the next SetEnabled on the glass.
        Assert.Equal(plain + 16, Width(), 0.01f);
        Run("grey = text.SceneObject:AddComponent(UI.PostUIGrayMaterial.BoundType())");
        Assert.Equal(plain, Width());
        Run("glass:SetEnabled(true)");
        Assert.Equal(plain + 16, Width(), 0.01f);
        Run("text.Material = nil");
        Assert.Equal(plain, Width());

        float Width()
        {
            // The mesh is rebuilt during a frame, so a change shows in the width only after this
            // step.
            Step();
            return text.CanvasRenderer.Mesh.Vertices.ToArray().Max(static corner => corner.Position.X)
                - text.CanvasRenderer.Mesh.Vertices.ToArray().Min(static corner => corner.Position.X);
        }
    }

    [Fact]
    public void Nothing_is_set_before_somebody_shows_the_effect()
    {
        Run("""
            class, first = UI.PostUIFrostedGlassMaterial.BoundType(), graphic('Image')
            first.SceneObject:AddComponent(class)
            """);
        // Ends the material that the first image brought up, so the second cannot lean on it.
        // While the second image is hidden, SetScale is ignored and scale stays at 2; once it is
        // shown, the same call takes effect.
        Get<UILib.Image>("first").Material!.End();
        Run("""
            local image = graphic('Image')
            image.SceneObject:SetActive(false)
            local glass = image.SceneObject:AddComponent(class)
            glass:SetScale(5)
            assert(glass.scale == 2)
            image.SceneObject:SetActive(true)
            glass:SetScale(5)
            assert(glass.scale == 5)
            """);
    }

    [Fact]
    public void A_flash_lights_up_and_fades_also_when_its_component_ends()
    {
        Run("""
            image = graphic('Image')
            local dodge = image.SceneObject:AddComponent(UI.PostUILinearDodgeMaterial.BoundType())
            material = image.Material
            dodge:SetColor(Colour.New(1, 0, 0, 1))
            dodge:Flash(1)
            """);
        // Held here because the material is still read after its image has been destroyed.
        var material = Get<Material>("material");
        Assert.Equal(new Colour(1, 0, 0), material.GetColour("_DodgeColor"));
        Step(30);
        Assert.InRange(material.GetFloat("_DodgeWeight"), 0.9f, 1);
        // The flash is close to full strength at this point. The fade must not depend on the
        // component: 6 frames later the weight is partly down, and after 30 more it is exactly 0.
        Run("Engine.EngineObject.DestroyNow(image.SceneObject)");
        Step(6);
        Assert.InRange(material.GetFloat("_DodgeWeight"), 0.1f, 0.6f);
        Step(30);
        Assert.Equal(0, material.GetFloat("_DodgeWeight"));
    }

    [Fact]
    public void A_pattern_that_is_missing_changes_nothing()
    {
        Install();
        // The first texture must load, or the last line would compare nil with nil and prove
        // nothing. Then a missing picture in a known bundle and a missing bundle are tried; both
        // must leave the pattern alone and raise no error.
        Run("""
            image = graphic('Image')
            local dissolve = image.SceneObject:AddComponent(UI.PostUIDissolveMaterial.BoundType())
            dissolve:SetFloatA(0.5)
            dissolve:SetFloatB(2)
            dissolve:SetTextureFromBundle('photos', 'lake')
            before = image.Material:GetTexture('_DissolvePattern')
            dissolve:SetTextureFromBundle('photos', 'nothing')
            dissolve:SetTextureFromBundle('nowhere', 'lake')
            assert(before ~= nil and image.Material:GetTexture('_DissolvePattern') == before)
            """);
    }

    [Fact]
    public void A_view_brings_its_effect_along()
    {
        Install();
        Run("panel = open('soft', 3)");
        WaitFor("loaded");
        Step(2);
        var picture = Get<UILib.Image>("panel.viewTable.picture");
        Assert.Equal(3, picture.FindComponent<PostUIBlurMaterial>()!.blurFactor);
        Assert.Equal("UI/PostUIBlur", picture.Material!.Shader!.Name);
        // The effect needs both extra channels on the canvas, since they carry the bounds of each
        // picture to the shader.
        Assert.Equal(CanvasChannels.Uv1 | CanvasChannels.Uv2, picture.Canvas!.ExtraChannels);
        Run("close(panel)");
    }

    /// <summary>A blur must not take in what lies beside them in the texture.</summary>
    [Fact]
    public void Each_character_and_each_picture_knows_where_it_ends()
    {
        var texture = new Texture2D(64, 64, TextureFormat.Rgba32, false);
        var image = Get<UILib.Image>("graphic('Image')");
        image.Sprite = Sprite.Create(texture, new Rect(16, 0, 32, 16), Vector2.Zero, border: new Vector4(4));
        image.Kind = ImageKind.Sliced;
        var text = Get<UILib.Text>("graphic('Text')");
        (text.Font, text.Text) = (Manager.FindDefaultFont(), "ab");
        Step();
        // Copied before the effect is added, as the measure for the changed mesh below.
        var letters = text.CanvasRenderer.Mesh.Vertices.ToArray();
        image.SceneObject.AddComponent<PostUIBlurMaterial>();
        text.SceneObject.AddComponent<PostUIBlurMaterial>();
        Step();
        // The sprite covers x from 16 to 48 and y from 0 to 16 of a 64 pixel texture, which gives
        // 0.25, 0, 0.75 and 0.25. Slicing cuts the image into pieces, but each corner must still
        // carry the bounds of the whole sprite and not those of its piece.
        Assert.All(image.CanvasRenderer.Mesh.ExtraUvs.ToArray(), static corner =>
            Assert.Equal((0.25f, 0, 0.75f, 0.25f), (corner.Uv1.X, corner.Uv1.Y, corner.Uv2.X, corner.Uv2.Y)));
        var mesh = text.CanvasRenderer.Mesh;
        // Two letters give two different areas, shared by the corners of each letter.
        Assert.Equal(2, mesh.ExtraUvs.ToArray().Distinct().Count());
        var end = letters.Max(static corner => corner.Uv0.X);
        // The bounds stay at the edge the letters had before, although the quads themselves have
        // grown.
        Assert.Equal(end, mesh.ExtraUvs.ToArray().Max(static area => area.Uv2.X));
        // The first corner moves left by more than one unit, which leaves room for the blur to
        // spread.
        Assert.True(mesh.Vertices[0].Position.X < letters[0].Position.X - 1);
    }
}
