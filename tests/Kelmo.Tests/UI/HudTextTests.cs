/*
 * Checks texts that UIMeshText builds from atlas pictures, and the HUDText animation that moves,
 * scales and fades them. Most of the work is done by Lua snippets, which leave their results in
 * globals such as text, mover and hud for the C# side to read back. The constructor registers the
 * atlas and defines two script helpers, number and write, so it has to run before the tests use
 * them. Animated tests advance the clock with Step and then compare transforms, the alpha of the
 * renderer, or the names that callbacks left through note.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;
using UILib;

namespace Kelmo.Tests;

public sealed class HudTextTests : PanelWorld
{
    /// <summary>
    /// Scripts see it under the same name. Objects made by number hang below it, so destroying it
    /// takes them along, and hiding it hides them.
    /// </summary>
    readonly SceneObject stage = new("stage");

    public HudTextTests()
    {
        // The two pictures differ in height, 20 against 30, so that alignment within a line shows.
        // One has a name of two characters, which makes the lengths matter.
        AddAtlas("signs", ("a", new Rect(0, 0, 10, 20)), ("bc", new Rect(16, 8, 30, 30)));
        Scripts.SetGlobal("stage", stage);
        // In write the order counts: atlas and lengths are only stored, and setting Text is what
        // draws. The text hangs below the mover, which is the object that an animation moves.
        Run("""
            stage:AddComponent(HUDTextControl.BoundType())
            line = Engine.AnimationCurve.Linear
            function number(name)
                local mover = Engine.SceneObject.New(name)
                mover.Transform:SetParent(stage.Transform)
                return UIMeshText.Create(mover), mover.Transform
            end
            function write(text, atlas, lengths, names)
                text.AtlasName = atlas
                text.TextLen = lengths
                text.Text = names
            end
            """);
    }

    public override void Dispose()
    {
        EngineObject.Destroy(stage);
        base.Dispose();
    }

    [Fact]
    public void Pictures_of_an_atlas_stand_side_by_side()
    {
        // The lengths 1, 2 and 1 cut 'abca' into a, bc and a. The widths add up to 10 + 30 + 10 =
        // 50, and the highest picture gives the height of 30.
        Run("text = number('it') write(text, 'signs', '121', 'abca')");
        var text = Get<UIMeshText>("text");
        Assert.Equal("50 30", Get<string>("text:Width() .. ' ' .. text:Height()"));
        var mesh = text.SceneObject.FindComponent<MeshFilter>()!.SharedMesh!;

        // The low ones are in the middle of the high one.
        Assert.Equal([new(0, 25, 0), new(0, 5, 0), new(10, 25, 0), new(10, 5, 0), new(10, 30, 0)], mesh.Vertices[..5]);
        // Vertex 4 is the upper left corner of the second picture: x 16, y 8 + 30 = 38 in a
        // texture of 64. Vertex 7 is its lower right corner, 16 + 30 = 46 and 8.
        Assert.Equal(new Vector2(16, 38) / 64, mesh.GetUvs(0)[4]);
        Assert.Equal(new Vector2(46, 8) / 64, mesh.GetUvs(0)[7]);
        // Three pictures of two triangles each make 3 * 6 = 18 indices.
        Assert.Equal(18, mesh.IndexCount);

        // Only a new text is drawn anew.
        Run("write(text, 'signs', '1', 'abca')");
        // The lengths went from '121' to '1' while the names stayed, so the three old pictures are
        // still there.
        Assert.Equal(50, text.Width());
        Run("text.Text = 'a'");
        // New names use the stored length '1' and leave one picture. The mesh fetched above is
        // filled again and not replaced, which is why the old variable shows 6 indices.
        Assert.Equal((10, 20, 6), (text.Width(), text.Height(), mesh.IndexCount));
        Run("text.Text = nil");
        Assert.True(text.FindComponent<MeshFilter>()!.SharedMesh == null);
    }

    [Fact]
    public void The_same_text_may_be_drawn_again_from_another_atlas()
    {
        // It has the same name for a picture of another width, 40 in place of 10, so the width
        // tells which atlas was drawn.
        AddAtlas("wide", ("a", new Rect(20, 0, 40, 20)));
        Run("text = number('it') write(text, 'signs', '1', 'a')");
        var text = Get<UIMeshText>("text");
        var renderer = text.SceneObject.FindComponent<MeshRenderer>()!;
        var first = renderer.SharedMaterial;
        Run("text.AtlasName = 'wide'");
        // A new atlas name alone changes neither the picture nor the material.
        Assert.Equal((10, first), (text.Width(), renderer.SharedMaterial));
        // The names equal the old ones, yet the text is drawn, because the atlas has changed since
        // the last drawing.
        Run("text.Text = 'a'");
        Assert.Equal(40, text.Width());
        Assert.NotSame(first, renderer.SharedMaterial);
    }

    [Fact]
    public void A_text_has_its_width_before_it_is_shown()
    {
        // On a hidden stage the width must come from setting the text, not from being shown: 10 +
        // 30 = 40. The copy has to know its width without being written to.
        Run("""
            stage:SetActive(false)
            text = number('it')
            write(text, 'signs', '12', 'abc')
            copy = Engine.EngineObject.Copy(text)
            assert(text:Width() == 40 and text:Height() == 30)
            assert(copy:Width() == 40)
            Engine.EngineObject.DestroyNow(copy.SceneObject)
            """);
    }

    /// <summary>
    /// In the first case the second picture wants two characters and only 'b' is left. In the
    /// second '/' is no digit, though it stands right before '0' in ASCII. In the third the atlas
    /// has no picture 'x'.
    /// </summary>
    [Theory]
    [InlineData("12", "ab")]
    [InlineData("1/", "ab")]
    [InlineData("11", "ax")]
    public void A_text_that_cannot_be_drawn_is_an_error_and_shows_nothing(string lengths, string names)
    {
        // A valid text comes first, so that there is a mesh which the failure must take away.
        Run("text = number('it') write(text, 'signs', '1', 'a')");
        var filter = Get<UIMeshText>("text").SceneObject.FindComponent<MeshFilter>()!;
        Assert.True(filter.SharedMesh != null);
        Run($"text.TextLen = '{lengths}'");
        Assert.Throws<LuaScriptError>(() => Run($"text.Text = '{names}'"));
        Assert.True(filter.SharedMesh == null);
        // These are the values of the last good drawing. They must be drawn again, so a failure
        // may not leave them remembered as already shown.
        Run("write(text, 'signs', '1', 'a')");
        Assert.True(filter.SharedMesh != null);
    }

    [Fact]
    public void All_texts_of_an_atlas_share_its_material()
    {
        AddAtlas("others", ("a", new Rect(0, 0, 10, 20)));
        // Each round makes a new text. An unknown atlas is no script error here, it only leaves
        // the text without a material.
        var materials = new[] { "signs", "signs", "others", "missing" }.Select(atlas =>
        {
            Run($"text = number('it') write(text, '{atlas}', '1', 'a')");
            return Get<UIMeshText>("text").SceneObject.FindComponent<MeshRenderer>()!.SharedMaterial;
        }).ToArray();
        Assert.True(materials[0] != null && materials[2] != null && materials[3] == null);
        Assert.Same(materials[0], materials[1]);
        Assert.NotSame(materials[0]!.MainTexture, materials[2]!.MainTexture);
    }

    [Fact]
    public void A_text_follows_its_curves_and_then_tells()
    {
        // The third argument, left nil, is followed by the curves for height, scale and alpha.
        // They run over one second while the animation lasts half of one, which shows that they
        // are read by seconds and not by the share of the duration.
        Run("""
            text, mover = number('it')
            mover.LocalPosition = Vector3.New(1, 2, 3)
            mover.LocalEulerAngles = Vector3.New(0, 90, 0)
            local rise, grow, fade = line(0, 0, 1, 60), line(0, 1, 1, 3), line(0, 1, 1, -1)
            hud = HUDText.AttachSimple(text.SceneObject, 0.5, nil, rise, grow, fade, function() note('end') end)
            """);
        var mover = Get<Transform>("mover");
        // Fifteen steps are a quarter of a second: height 2 + 60 / 4 = 17, scale 1 + 2 / 4 = 1.5,
        // alpha 1 - 2 / 4 = 0.5. X, Z and the rotation keep their values.
        Step(15);
        Assert.Equal(new Vector3(1, 17, 3), Rounded(mover.LocalPosition));
        Assert.Equal(new Vector3(1.5f), Rounded(mover.LocalScale));
        Assert.Equal(90, mover.LocalEulerAngles.Y, 0.01f);
        Assert.Equal(0.5f, Alpha(), 0.01f);

        // The end is seen before anybody hears of it.
        Step(16);
        Assert.Equal("", Taken());
        // After 31 steps the height is 2 + 31 = 33, so the curve is read a little past the half
        // second. Alpha would be just below zero there and is held at 0.
        Assert.Equal((33, 0), (MathF.Round(mover.LocalPosition.Y), Alpha()));
        Step(2);
        Assert.Equal("end", Taken());
        Step(30);
        Assert.Equal("", Taken());
        // The start position is back at once, without a step.
        Run("hud:Replay()");
        Assert.Equal(new Vector3(1, 2, 3), mover.LocalPosition);
        Run("hud:Stop()");
        // Forty steps are more than the whole duration, so a stopped animation would have told by
        // now.
        Step(40);
        Assert.Equal("", Taken());

        float Alpha()
        {
            // Alpha is read from the property block of the renderer, since texts of one atlas
            // share their material and could not fade apart through it.
            var block = new PropertyBlock();
            Get<UIMeshText>("text").SceneObject.FindComponent<MeshRenderer>()!.GetPropertyBlock(block);
            return block.GetFloat("_Alpha");
        }
    }

    [Fact]
    public void Its_function_may_do_anything_to_any_text()
    {
        EngineEar.Expect("on purpose");
        Run("""
            local function run(name, atEnd)
                local text, mover = number(name)
                local hud
                hud = HUDText.AttachSimple(text.SceneObject, 0.1, nil, line(0, 0, 1, 1), nil, nil, function()
                    note(name)
                    atEnd(hud, mover.SceneObject)
                end)
                return mover.SceneObject
            end
            local first = run('first', function() end)
            run('again', function(hud) hud:Replay() end)
            run('hidden', function(_, object) object:SetActive(false) first:SetActive(false) end)
            run('broken', function() error('on purpose') end)
            run('destroyed', function(_, object) Engine.EngineObject.DestroyNow(object) end)
            run('new', function(hud)
                HUDText.AttachSimple(hud.SceneObject, 0.1, nil, nil, nil, nil, function() note('newer') end)
            end)
            """);
        // Eight steps pass the 0.1 seconds of all six. 'first' is missing because 'hidden'
        // switches it off before its function has run. The names are sorted, so the order among
        // the others is left open.
        Step(8);
        Assert.Equal("again broken destroyed hidden new", string.Join(' ', Taken().Split(' ').Order()));
        Step(8);
        // Only the replayed text and the animation put in place of 'new' have a second end. The
        // failed function is not tried again.
        Assert.Equal("again newer", string.Join(' ', Taken().Split(' ').Order()));
    }

    [Fact]
    public void What_cannot_be_animated_is_refused()
    {
        // Refused are a missing object, a curve that needs a parent where the text has none, and a
        // call with eight arguments, while the accepted ones have seven or eleven. A refusal must
        // not leave a component behind. This text is not below the stage, so the script destroys
        // it itself.
        Run("""
            text = UIMeshText.Create(nil)
            assert(not pcall(HUDText.AttachSimple, nil, 1, nil, nil, nil, nil, nil))
            assert(not pcall(HUDText.AttachSimple, text.SceneObject, 1, line(0, 0, 1, 1), nil, nil, nil, nil))
            assert(not pcall(HUDText.AttachSimple, text.SceneObject, 1, nil, nil, nil, nil, nil, nil))
            assert(text.SceneObject:FindComponent('HUDText') == nil)

            -- Fading alone needs nobody above.
            local fade = line(0, 1, 1, 0)
            local hud = HUDText.AttachSimple(text.SceneObject, 1, nil, nil, nil, nil, nil, nil, nil, fade, nil)
            hud.animationName, hud.animationStartTime = 'fade', 2
            assert(hud.animationName == 'fade' and hud.animationStartTime == 2)
            Engine.EngineObject.Destroy(text.SceneObject)
            """);
    }

    /// <summary>It stays for the other tests.</summary>
    static void AddAtlas(string name, params (string Name, Rect Place)[] sprites)
    {
        // The first atlas of a name wins and later sprites for it are ignored, so a name must
        // stand for the same pictures in all tests.
        if (Manager.CachedKeys.Contains("atlas/" + name))
            return;
        var texture = new Texture2D(64, 64, TextureFormat.Rgba32, false);
        // Names and sprites belong together by their index, so both arrays are made from the same
        // list in the same order.
        UIHost.AddAtlas(name, new UIAtlasHolder
        {
            uiAtlas = texture,
            nameArray = [.. sprites.Select(static sprite => sprite.Name)],
            spriteArray = [.. sprites.Select(sprite => Sprite.Create(texture, sprite.Place, Vector2.Zero))],
        });
    }

    static Vector3 Rounded(Vector3 vector) => Vector3.Round(vector * 100) / 100;
}
