/*
 * Checks where a shader's values, keywords and passes come from and what is drawn when something
 * is wrong. Most drawing tests call Scene, which builds a target, a camera and one quad with a
 * material from the given shader text, then change material, block or global state and call Draw,
 * which runs a frame and returns the middle pixel. Expected colours follow from the arithmetic in
 * the shader texts. Other tests read shader files or blit without a scene, and some never draw.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class MaterialTests(EngineThread engine)
{
    static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255), Black = new(0, 0, 0);

    /// <summary>
    /// Turns each source of values into a visible colour: _Color and the undeclared _Everywhere are
    /// added, BLUE adds full blue and DARK removes red. With nothing set it draws the default red.
    /// </summary>
    const string Sums = """
        [shader Test/Sums]
        tag Look = Plain
        keywords = BRIGHT DARK | BLUE
        _Color = colour 1 0 0 1
        [pass 0]
        [vertex]
        void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
        [fragment]
        uniform vec4 _Everywhere;
        void main()
        {
            oColour = _Color + _Everywhere;
        #ifdef BLUE
            oColour.b += 1;
        #endif
        #ifdef DARK
            oColour.r = 0;
        #endif
        }
        """;

    [Fact]
    public void Values_come_from_block_then_material_then_shader_and_the_rest_from_everywhere() => engine.Run(() =>
    {
        var (target, quad) = Scene(Sums);
        // The material is fresh from Scene, so this red is the default in the shader text.
        Assert.Equal(Red, Draw(target));

        quad.SharedMaterial!.SetColour("_Color", Colour.Black);
        // _Everywhere has no default in the shader, so it is taken from the global values: black
        // from the material plus green gives green.
        Shader.SetGlobalVector("_Everywhere", new Vector4(0, 1, 0, 0));
        Assert.Equal(Green, Draw(target));

        var block = new PropertyBlock();
        block.SetColour("_Color", Blue);
        quad.SetPropertyBlock(block);
        Shader.SetGlobalVector("_Everywhere", default);
        // The block's blue wins over the black still held by the material, which shows again once
        // the block is removed.
        Assert.Equal(Blue, Draw(target));

        quad.SetPropertyBlock(null);
        Assert.Equal(Black, Draw(target));
        // A block set for index 1 alone counts as having one, and has to be removed under the same
        // index.
        quad.SetPropertyBlock(block, 1);
        Assert.True(quad.HasPropertyBlock());
        quad.SetPropertyBlock(null, 1);
        Assert.False(quad.HasPropertyBlock());
    });

    [Fact]
    public void Keywords_of_material_and_process_choose_the_program() => engine.Run(() =>
    {
        var (target, quad) = Scene(Sums);
        quad.SharedMaterial!.EnableKeyword("BLUE");
        // Red from the default plus blue from the keyword.
        Assert.Equal(new Colour32(255, 0, 255), Draw(target));
        Shader.EnableKeyword("DARK");
        // The process-wide DARK joins the material's BLUE: red goes and blue stays.
        Assert.Equal(Blue, Draw(target));
        quad.SharedMaterial.EnabledKeywords = [];
        // Clearing the material's list must not touch the global DARK, which still removes the
        // red.
        Assert.Equal(Black, Draw(target));
    });

    [Fact]
    public void Another_shader_keeps_the_values_and_a_renderers_own_copy_leaves_others_alone() => engine.Run(() =>
    {
        var (target, quad) = Scene(Sums);
        var shared = quad.SharedMaterial!;
        // Material gives the renderer its own copy, so green must not reach the shared one,
        // checked two lines on.
        quad.Material!.Colour = Green;
        Assert.Equal(Green, Draw(target));
        Assert.Equal((Colour)Red, shared.Colour);
        // The colour is kept by name, so another shader with the same value draws green too.
        quad.Material.Shader = Shader.Find("Unlit");
        Assert.Equal(Green, Draw(target));
        quad.SharedMaterial = shared;
        Assert.Equal(Red, Draw(target));
    });

    /// <summary>
    /// An empty tag draws with all passes, and blue from pass 3 ends on top. Look matches the value
    /// Plain, so only pass 0 draws green. The drawn shader has no tag Other, so nothing is drawn
    /// and the background stays.
    /// </summary>
    [Theory]
    [InlineData("", 0, 0, 255)]
    [InlineData("Look", 0, 255, 0)]
    [InlineData("Other", 0, 0, 0)]
    public void A_replacement_draws_everything_or_what_its_passes_name(string tag, byte r, byte g, byte b) => engine.Run(() =>
    {
        var (target, _) = Scene(Sums);
        var replacement = Shader.Read("""
            [shader Test/Replacement]
            [vertex]
            void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [pass 0]
            for Look = Plain
            [fragment]
            void main() { oColour = vec4(0, 1, 0, 1); }
            [pass 3]
            for Look = Fancy
            [fragment]
            void main() { oColour = vec4(0, 0, 1, 1); }
            """, "replacement");
        Camera.AllEnabled[0].SetReplacementShader(replacement, tag);
        Assert.Equal(new Colour32(r, g, b), Draw(target));
    });

    [Fact]
    public void Values_are_taken_over_and_mixed_without_the_shader() => engine.Run(() =>
    {
        var (red, green, mixed) = (new Material(Canvas.DefaultMaterial()), Plain(), Plain());
        red.Colour = new Colour(1, 0, 0);
        // Sums declares no _Weight, yet the material has to keep and mix it.
        green.SetFloat("_Weight", 2);
        // At 0 the result is all red's, and the _Weight that red lacks counts as 0. Halfway it is
        // (0 + 2) / 2 = 1.
        mixed.Lerp(red, green, 0);
        Assert.Equal((red.Colour, 0f), (mixed.Colour, mixed.GetFloat("_Weight")));
        mixed.Lerp(red, green, 0.5f);
        Assert.Equal(1, mixed.GetFloat("_Weight"));
        var shader = green.Shader;
        green.CopyProperties(red);
        // Copying properties takes the values but leaves the shader, unlike the copying
        // constructor below.
        Assert.Equal((red.Colour, shader), (green.Colour, green.Shader));
        Assert.Equal(red.Shader, new Material(red).Shader);

        static Material Plain() => new(Shader.Read(Sums, "sums"));
    });

    [Fact]
    public void Shaders_know_the_size_of_a_texture_also_when_it_has_changed() => engine.Run(() =>
    {
        var (target, quad) = Scene("""
            [shader Test/Size]
            _Texture = texture white
            [pass 0]
            [vertex]
            void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [fragment]
            void main() { oColour = vec4(_Texture_TexelSize.zw / 255, 0, 1); }
            """);
        var texture = new Texture2D(50, 20);
        quad.SharedMaterial!.MainTexture = texture;
        // The zw parts hold width and height in pixels; divided by 255 they come back as those
        // very byte values.
        Assert.Equal(new Colour32(50, 20, 0), Draw(target));
        texture.Resize(5, 10);
        // The material has not been touched since, so the size must follow the texture itself.
        Assert.Equal(new Colour32(5, 10, 0), Draw(target));
    });

    [Fact]
    public void A_shorter_array_leaves_nothing_of_the_last_material_behind() => engine.Run(() =>
    {
        var (target, quad) = Scene("""
            [shader Test/Array]
            [pass 0]
            [vertex]
            void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [fragment]
            uniform vec4 _Parts[3];
            uniform float _Blues[2];
            void main() { oColour = _Parts[0] + _Parts[1] + _Parts[2] + vec4(0, 0, _Blues[0] + _Blues[1], 1); }
            """);
        var (red, green) = (Vector4.UnitX, Vector4.UnitY);
        Shader.SetGlobalVectors("_Parts", new[] { red, default, green });
        Shader.SetGlobalFloats("_Blues", new float[] { 0, 1 });
        // Red, nothing and green from _Parts plus 0 + 1 from _Blues add up to white.
        Assert.Equal(new Colour32(255, 255, 255), Draw(target));
        Shader.SetGlobalVectors("_Parts", new[] { red });
        Shader.SetGlobalFloats("_Blues", new float[1]);
        // Elements past the end of the shorter arrays have to read as zero; leftovers of green or
        // blue would show here.
        Assert.Equal(Red, Draw(target));
        quad.SharedMaterial!.SetVector("_Parts", green);
        // A single vector on the material replaces the whole global array: green fills element 0
        // and no red remains.
        Assert.Equal(Green, Draw(target));
    });

    [Fact]
    public void Passes_are_drawn_by_their_number_or_all_in_turn() => engine.Run(() =>
    {
        var material = new Material(Shader.Read("""
            [shader Test/Gaps]
            [vertex]
            void main() { gl_Position = vec4(aPosition.xy, 0, 1); }
            [pass 10]
            blend = one one
            [fragment]
            void main() { oColour = vec4(0, 1, 0, 0); }
            [pass 2]
            [fragment]
            void main() { oColour = vec4(1, 0, 0, 1); }
            """, "gaps"));
        var target = Scenery.Target();
        Graphics.Blit(null, target, material, 10);
        Assert.Equal(new Colour32(0, 255, 0, 0), Scenery.PixelOf(target, 3, 3));
        Graphics.Blit(null, target, material, 2);
        Assert.Equal(Red, Scenery.PixelOf(target, 3, 3));
        Graphics.Blit(null, target, material);
        // Without a number the passes run in numeric order, not file order: 2 writes red, then 10
        // adds green, making yellow. The other way round pass 2 would overwrite the green and
        // leave red.
        Assert.Equal(new Colour32(255, 255, 0), Scenery.PixelOf(target, 3, 3));
        Assert.False(material.ActivatePass(0));
    });

    [Fact]
    public void What_cannot_be_drawn_is_magenta_and_named_once_in_the_log() => engine.Run(() =>
    {
        // The misspelt _Colr is declared nowhere, so the program cannot compile. Two frames are
        // drawn to show that the message comes only once.
        var (target, quad) = Scene(Sums.Replace("_Color +", "_Colr +"));
        var magenta = new Colour32(255, 0, 255);
        Assert.Equal(magenta, Draw(target));
        Assert.Equal(magenta, Draw(target));
        Assert.Contains("Test/Sums", Assert.Single(EngineEar.Lines).Text);

        // Shader.Read accepts the broken text and the fault shows up in drawing and log, whereas
        // ShaderFile.Read throws.
        quad.SharedMaterial = new Material(Shader.Read("[shader", "half.shader"));
        Assert.Equal(magenta, Draw(target));
        Assert.Contains(EngineEar.Lines, line => line.Text.Contains("half.shader"));

        // Triangle index 2 points past the two vertices.
        quad.SharedMaterial = new Material(Shader.Find("Unlit")!);
        ((MeshFilter)quad.FindComponent(typeof(MeshFilter))!).SharedMesh =
            new Mesh { Name = "torn", Vertices = [default, new(0.1f, 0.1f, 0)], Triangles = [0, 1, 2] };
        EngineEar.Forget();
        // Unscaled, the mesh reaches 0.1 units, less than a pixel; tenfold it stretches 8 pixels
        // from the middle, over the one that Draw reads.
        quad.Transform.LocalScale = new Vector3(10);
        Assert.Equal(magenta, Draw(target));
        Assert.Contains("torn", Assert.Single(EngineEar.Lines).Text);
    });

    [Theory]
    [InlineData("[pass 0]", "[shader NAME]")]
    [InlineData("[shader A]", "a pass")]
    [InlineData("[shader A]\n[pass 1]\n[pass 1]", "twice")]
    [InlineData("[shader A]\n\nqueue = many", "line 3")]
    [InlineData("[shader A]\n[pass 0]\ncull = sideways", "Back")]
    [InlineData("[shader A]\n[pass 0]\nblend = one", "blend")]
    [InlineData("[shader A]\n_X = thing", "thing")]
    public void A_wrong_shader_file_says_where_and_what(string text, string expected) =>
        Assert.Contains(expected, Assert.Throws<ShaderException>(() => ShaderFile.Read(text, "file")).Message);

    [Fact]
    public void Of_several_shaders_with_one_name_the_last_is_found_and_the_engines_own_only_when_there_is_no_other()
    {
        var own = Shader.Find("Lines");
        Shader[] loaded = [Read(), Read()];
        Assert.Same(loaded[1], Shader.Find("Lines"));
        // Destroying both loaded shaders brings the engine's own back and keeps them out of later
        // lookups.
        Array.ForEach(loaded, static shader => EngineObject.DestroyNow(shader, assets: true));
        Assert.Same(own, Shader.Find("Lines"));

        static Shader Read() => Shader.Read("[shader Lines]\n[pass 0 main]", "lines.shader");
    }

    static (RenderTexture Target, MeshRenderer Quad) Scene(string shader)
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var quad = Scenery.Quad(Red);
        quad.SharedMaterial = new Material(Shader.Read(shader, "test.shader"));
        return (target, quad);
    }

    /// <summary>
    /// Alpha is forced to 255 because the shaders' sums also change it and only the colour is
    /// compared.
    /// </summary>
    static Colour32 Draw(RenderTexture target)
    {
        Runtime.Current.Step();
        return Scenery.PixelOf(target, 16, 16) with { A = 255 };
    }
}
