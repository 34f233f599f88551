/*
 * Compares pictures and materials of entities before, during and after changes to their looks.
 * Most tests spawn a model in an EntityWorld, wait until ready has the expected length, stop its
 * animation so that pictures can be equal pixel by pixel, and then run Lua commands between two
 * calls of pictures.Take(). The last ones listen to the visibility callbacks instead. Whatever a
 * change does, the tests demand that it can be taken back, that it covers all parts of the body
 * and that it does not pass to the next user of the same object.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// Classes in one xUnit collection do not run at the same time, which matters because they share
/// the engine that Runtime.Current stands for.
/// </summary>
[Collection("Engine")]
public sealed class EntityLooksTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    const string Red = "Colour.New(1, 0, 0, 1)";
    /// <summary>
    /// The first number is the change per frame, from the second to the third, so this body is gone
    /// after one frame.
    /// </summary>
    const string Crumble = "hero:StartDissolve(1, 0, 1, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)";

    /// <summary>Model, what is done to it, whether the next entity gets the same object.</summary>
    public static TheoryData<string, string, bool> Changes => new()
    {
        { "hero", "it:PlayAnimation('die', 1, 0, 0.9) it:SetAnimationSpeed(0)", true },
        { "hero", "it:SetMoveDirection(Vector3.New(1, 0, 0)) it:SetScale(1.5) it:SetPositionXYZ(0.5, 0, 0)", true },
        { "hero", $"it:SetMaterialColor('_Color', {Red})", true },
        { "hero", "it:SetAlpha(0.3)", true },
        { "hero", "it:SetAlphaByPropertyBlock(0.3)", true },
        { "hero", "it:SetAlphaByPropertyBlock(0.3) it:SetMaterialFloat('_Brightness', 2)", true },
        { "gloomcap", "it:SetTimedShaderFloat(0.01)", true },
        { "hero", "it:SetHidden(true)", true },
        { "knight", $"it:SetAlpha(0.3) it:StartColorFlash(9, 20, {Red}, {Red}) it:SetHidden(true)", true },
        { "hero", "it:SetBlobShadow(true) it:SetBlobShadowScale(3)", true },
        { "hero", $"it:ShowGroundProjector(1.5, 1.2, 4, 0, {Red}, 1, Vector3.New(0, 2, 0))", true },
        { "hero", "it:SetSkinnedRenderersHidden(true)", false },
        { "hero", "it:ShowOnlyChild('m_hero')", false },
        { "hero", "it:StartMaterialPulse(9, 1, 9)", true },
        { "hero", $"it:StartColorFlash(9, 20, {Red}, {Red})", true },
        { "hero", $"it:StartFlash({Red}, {Red}, 1)", true },
        { "hero", "it:StartDissolve(0.1, 0, 1, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)", true },
        { "hero", "it:StartFadeOut(0.5, 0, 9, nil)", true },
        { "hero", "it:StartWaveFade(1, 3, 0.2, nil)", true },
        { "hero", $"it:SetHighlightColor({Red})", true },
        { "hero", "it:EnableWeaponTrail() it:PlayAnimation('attack', 1, 0, 0.3)", true },
        { "hero", $"it:SetMotionGhost(true, {Red}, 0, 5, 9) it:SetPositionXYZ(0.5, 0, 0)", true },
        { "hero", "it:PlayAnimation('attack', 1, 0, 0) it:StartSkillGhost(1, 3, 9, 1, 0, 0.3)", true },
        { "chest", $"it:SetHighlightColor({Red})", true },
        { "chest", $"it:StartColorFlash(9, 20, {Red}, {Red})", true },
        { "chest", $"it:SetMaterialColor('_Color', {Red})", false },
        { "chest", "it:SetHidden(true)", true },
    };

    /// <summary>
    /// The last value of a row tells whether the released object is handed out again. Where it is
    /// false, as after ShowOnlyChild, the next entity must get another object, and in both cases it
    /// must look untouched.
    /// </summary>
    [Theory]
    [MemberData(nameof(Changes))]
    public void The_next_entity_looks_like_the_first(string name, string change, bool isReused) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, -4), new(0, 0.8f, 0));
        var first = Show();
        // Remembered before the release, to be compared with the object of the second entity.
        var model = world.ModelOf("it");
        world.Run(change);
        world.Frames(4);
        // If the change could not be seen, equal pictures at the end would prove nothing.
        Assert.NotEqual(first, pictures.Take());
        world.Run("it:Release()");
        Assert.Equal(first, Show());
        Assert.Equal(isReused, world.ModelOf("it") == model);

        Colour32[] Show()
        {
            // A fresh ready list lets the same wait for one entity work a second time.
            world.Run($"ready = {{}} it = spawn('{name}', 3)");
            world.RunUntil("#ready == 1");
            world.Frames(3);
            return pictures.Take();
        }
    });

    [Fact]
    public void The_camera_of_a_model_shows_its_glow() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        world.Run("it = spawn('chest', 5)");
        world.RunUntil("#ready == 1");
        world.Run("""
            it:SetCameraBloom()
            local eye = Engine.SceneObject.New('eye')
            eye:SetActive(false)
            eye:AddComponent(Engine.Camera.BoundType())
            eye.Transform:SetParent(it:GetModelTransform(), false)
            it:SetCameraBloom()
            it:SetCameraBloom(20)
            """);
        // Three calls leave exactly one bloom: the one made before there was a camera adds none,
        // the camera is found although its object is inactive, and the call with 20 adds no
        // second.
        Assert.Equal(10, Assert.Single(Runtime.Current.Objects.All<BloomEffectSec>()).threshold);
    });

    /// <summary>
    /// Shows the two ways to change looks. A property block leaves the shared material on the
    /// renderer, while GetSkinnedInstanceMaterials replaces it with copies that belong to this
    /// entity, until RestoreMaterials brings the shared one back. Changes must end up in the
    /// copies, since other entities use the shared material too.
    /// </summary>
    [Fact]
    public void Own_materials_come_and_go() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        world.Run("hero, chest = spawn('hero'), spawn('chest', 5)");
        world.RunUntil("#ready == 2");
        // The copy takes over the 0.5 set before it existed, and later calls of
        // SetAlphaByPropertyBlock write into it. AddRenderQueue(10) leaves 2900 as it is; with
        // 2900 as its second argument it makes 2910, while the shared material stays at 2000. The
        // chest has no skin, so asking for its instance materials raises an error.
        // AddComponentByName returns the existing component for false and a new one for true.
        world.Run("""
            local renderer = hero:FindBone('m_hero', true):FindComponent('SkinnedMeshRenderer')
                or hero:GetModelTransform():GetChild(0):FindComponent('SkinnedMeshRenderer')
            local shared = renderer.SharedMaterial
            assert(hero:FindInstanceMaterial('') == shared and hero:HasMaterialProperty('_Brightness'))
            assert(not hero:HasMaterialProperty('_Mark') and chest:HasMaterialProperty('_Color'))
            hero:SetAlphaByPropertyBlock(0.5)
            assert(renderer.SharedMaterial == shared)

            local own, count = hero:GetSkinnedInstanceMaterials()
            assert(count == 1 and own:Get(0) ~= shared and own:Get(0):GetColour('_Color').a == 0.5)
            hero:SetMaterialVector('_FlashColor', Vector4.New(1, 0, 0, 1))
            hero:SetTextureScaleOffset('_Texture', Vector2.New(2, 2), Vector2.New(0.5, 0))
            assert(own:Get(0):GetTextureScale('_Texture').x == 2 and shared:GetTextureScale('_Texture').x == 1)
            hero:SetAlphaByPropertyBlock(0.25)
            assert(own:Get(0).Shader.Name == 'Character/Transparent' and own:Get(0):GetColour('_Color').a == 0.25)
            hero:RestoreMaterials()
            assert(renderer.SharedMaterial == shared and shared.Shader.Name == 'Character/Standard')

            hero:SetRenderQueue(2900)
            hero:AddRenderQueue(10)
            assert(renderer.SharedMaterial.RenderQueue == 2900)
            hero:AddRenderQueue(10, 2900)
            assert(renderer.SharedMaterial.RenderQueue == 2910 and shared.RenderQueue == 2000)
            assert(not pcall(chest.GetSkinnedInstanceMaterials, chest) and chest:FindInstanceMaterial('') == nil)

            local seen = hero:AddComponentByName('MonoVisible', false)
            assert(seen ~= nil and hero:AddComponentByName('MonoVisible', false) == seen)
            assert(hero:AddComponentByName('MonoVisible', true) ~= seen)
            assert(hero:AddComponentByName('Nothing', true) == nil)
            assert(hero:GetMonoVisible() ~= nil and chest:GetMonoVisible() == nil)
            """);
    });

    /// <summary>Cape, armour and shadow go and come with the body, and so do its arms and helmet.</summary>
    [Theory]
    [InlineData("hero", "hero:SetHidden(true)", "hero:SetHidden(false)")]
    [InlineData("hero", "hero:SetAlpha(0)", "hero:RestoreMaterials()")]
    [InlineData("hero", "hero:SetAlphaByPropertyBlock(0)", "hero:SetAlphaByPropertyBlock(1)")]
    [InlineData("hero", Crumble, "hero:RestoreMaterials()")]
    [InlineData("knight", "hero:SetHidden(true)", "hero:SetHidden(false)")]
    [InlineData("knight", $"hero:SetHighlightColor({Red}) hero:SetHidden(true)", "hero:DisableHighlight() hero:SetHidden(false)")]
    [InlineData("knight", "hero:SetAlpha(0)", "hero:RestoreMaterials()")]
    [InlineData("knight", "hero:SetAlphaByPropertyBlock(0)", "hero:SetAlphaByPropertyBlock(1)")]
    [InlineData("knight", Crumble, "hero:RestoreMaterials()")]
    [InlineData("mage", "hero:SetAlphaByPropertyBlock(0)", "hero:SetAlphaByPropertyBlock(1)")]
    [InlineData("mage", Crumble, "hero:RestoreMaterials()")]
    public void Who_is_not_to_be_seen_leaves_nothing_behind(string model, string hide, string show) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, 4), new(0, 0.8f, 0));
        // The scene without anybody; whoever is hidden has to give exactly this picture, so a
        // forgotten shadow, cape or helmet is noticed.
        var empty = pictures.Take();
        world.Run($"hero = spawn('{model}')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetBlobShadow(true) hero:SetAnimationSpeed(0)");
        world.Frames(1);
        var full = pictures.Take();
        world.Run(hide);
        world.Frames(1);
        Assert.Equal(empty, pictures.Take());
        world.Run(show);
        world.Frames(1);
        Assert.Equal(full, pictures.Take());

        // Hiding and showing the whole entity must not bring back the renderers that were hidden
        // on their own.
        world.Run("hero:SetSkinnedRenderersHidden(true)");
        var bare = pictures.Take();
        world.Run("hero:SetHidden(true) hero:SetHidden(false)");
        Assert.Equal(bare, pictures.Take());
        // Makes sure that the step before had something to lose.
        Assert.NotEqual(full, bare);
    });

    [Theory]
    [InlineData("hero", "knight")]
    [InlineData("knight", "chest")]
    [InlineData("chest", "hero")]
    public void Nobody_sees_who_changes_clothes_while_he_is_hidden(string model, string next) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, 4), new(0, 0.8f, 0));
        var empty = pictures.Take();
        world.Run($"hero = spawn('{next}')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetAnimationSpeed(0)");
        // What the entity has to look like in the end, taken from one that came in these clothes
        // in the usual way.
        var full = pictures.Take();
        world.Run($"hero:Release(false) hero = spawn('{model}')");
        world.RunUntil("#ready == 2");
        world.Run("hero:SetHidden(true)");
        // ready stands at 2, so the two changes bring it to 3 and 4. The second one starts from
        // the model that the first has brought.
        for (var time = 3; time < 5; time++)
        {
            world.Run("hero:InitFromTemplate(0, nil)");
            Assert.Equal(empty, pictures.Take());
            world.Run($"hero:Reinit(1, 2, 'model/m_{next}', function(it) ready[#ready + 1] = it end, false)");
            world.RunUntil($"#ready == {time}");
            Assert.Equal(empty, pictures.Take());
        }

        // The new body runs its own animation, so it has to be stopped again before the pictures
        // can match.
        world.Run("hero:SetAnimationSpeed(0) hero:SetHidden(false)");
        Assert.Equal(full, pictures.Take());
    });

    [Fact]
    public void What_scripts_switch_off_or_hang_on_a_body_stays_as_it_is() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        // Created for its camera alone: IsVisible needs one that looks at the scene.
        _ = new EntityPictures(64, 64, new(0, 1, -6), new(0, 1, 0));
        world.Run("knight = spawn('knight')");
        world.RunUntil("#ready == 1");
        // The bag hangs on the arm but is not part of the body, so alpha must leave its material
        // alone. The helmet is switched off by the script and not by the entity.
        world.Run("""
            function part(name) return knight:FindBone(name, true):FindComponent('Renderer') end
            local bag = Engine.SceneObject.CreatePrimitive(3)
            bag.Name = 'bag'
            bag.Transform:SetParent(knight:FindBone('bone_arm_l'), false)
            local material = part('bag').SharedMaterial
            part('helmet').Enabled = false

            knight:SetAlpha(0.5)
            assert(part('head').SharedMaterial:GetColour('_Color').a == 0.5 and part('bag').SharedMaterial == material)
            """);
        Assert.Equal("arm_l bag head", SeenParts());
        // Hiding takes the knight's own parts; the bag, which a script has added, stays.
        world.Run("knight:SetHidden(true)");
        Assert.Equal("bag", SeenParts());
        // What a script sets on a hidden body shows nothing yet, but it has to count once he is
        // shown: then the helmet is there and the head is not.
        world.Run("part('helmet').Enabled, part('head').Enabled = true, false");
        Assert.Equal("bag", SeenParts());
        world.Run("knight:SetHidden(false)");
        Assert.Equal("arm_l bag helmet", SeenParts());

        // A part that is gone leaves the others their looks.
        world.Run($"knight:SetHighlightColor({Red}) Engine.SceneObject.Destroy(part('arm_r').SceneObject)");
        // Gives the destruction of the arm time to happen before the other parts are changed.
        world.Frames(2);
        world.Run("knight:SetAlphaByPropertyBlock(0.3) knight:SetHidden(true) knight:SetHidden(false)");
        Assert.Equal("arm_l bag helmet", SeenParts());

        string SeenParts()
        {
            // Visibility is the result of drawing, so frames have to pass first. The arm that gets
            // destroyed is not on the list, since looking it up would fail afterwards.
            world.Frames(2);
            string[] parts = ["arm_l", "bag", "head", "helmet"];
            return string.Join(' ', parts.Where(name => world.Get<Renderer>($"part('{name}')").IsVisible));
        }
    });

    [Fact]
    public void Scripts_can_dye_the_helmet_of_whoever_has_faded_in() => engine.Run(() =>
    {
        var looks = new List<Colour32[]>();
        // Each round adds two pictures, one solid and one half clear, so 0 and 1 belong to the
        // untouched knight and 2 and 3 to the one who has faded before.
        foreach (var before in (string[])["", "hero:SetAlphaByPropertyBlock(0.5) hero:SetAlphaByPropertyBlock(1)"])
        {
            using var world = new EntityWorld(game);
            var pictures = new EntityPictures(160, 160, new(1, 1.5f, 4), new(0, 0.8f, 0));
            world.Run("hero = spawn('knight')");
            world.RunUntil("#ready == 1");
            world.Run($"hero:SetAnimationSpeed(0) {before}");
            // Works only if the renderer has a material after the fade that a script can change
            // and that is still the one drawn.
            world.Run($"hero:FindBone('helmet'):FindComponent('Renderer').Material.Colour = {Red}");
            looks.Add(pictures.Take());
            world.Run("hero:SetAlphaByPropertyBlock(0.5)");
            looks.Add(pictures.Take());
        }

        Assert.Equal(looks[0], looks[2]);
        Assert.Equal(looks[1], looks[3]);
    });

    /// <summary>The shield of a mage is of glass, which cannot glow by itself.</summary>
    [Theory]
    [InlineData("mage:SetMaterialColor('_Color', Colour.New(0, 1, 0, 1))")]
    [InlineData("mage:SetAlpha(0.5)")]
    [InlineData("", "mage:StartFadeOut(0, 1, 0.05, nil)")]
    public void A_flash_takes_nothing_off_that_the_body_wears(string change, string meanwhile = "") => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, -4), new(0, 0.8f, 0));
        world.Run("mage = spawn('mage')");
        world.RunUntil("#ready == 1");
        world.Run("mage:SetAnimationSpeed(0) " + change);
        world.Frames(1);
        var before = pictures.Take();
        // In the last case a fade of 0.05 begins and ends within the flash of 0.1, and the flash
        // must not bring back a state from the middle of it.
        world.Run($"mage:StartColorFlash(0.1, 1, {Red}, {Red}) {meanwhile}");
        world.Frames(2);
        Assert.NotEqual(before, pictures.Take());
        world.Frames(6);
        Assert.Equal(before, pictures.Take());
    });

    [Fact]
    public void A_part_that_is_gone_leaves_no_materials_behind() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var counts = new List<int>();
        for (var i = 0; i < 3; i++)
        {
            // Lua evaluates both values before it assigns them, so the callback has to come in a
            // later frame to land in the new list.
            world.Run("ready, hero = {}, spawn('knight')");
            world.RunUntil("#ready == 1");
            // At this moment the helmet wears a material of its own from SetAlpha, and the release
            // can no longer find it on the body.
            world.Run("hero:SetAlpha(0.5) Engine.EngineObject.DestroyNow(hero:FindBone('helmet').SceneObject) hero:Release()");
            counts.Add(Runtime.Current.Objects.All(typeof(Material)).Count);
        }

        // The first round also loads what stays in the caches, so only the second and the third
        // are compared.
        Assert.Equal(counts[1], counts[2]);
    });

    /// <summary>Noses and hair are bodies of their own.</summary>
    [Fact]
    public void The_line_around_somebody_does_not_run_over_his_face() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(0, 1.2f, 1.8f), new(0, 1.2f, 0));
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetAnimationSpeed(0)");
        world.Frames(2);
        var before = pictures.Take();
        world.Run($"hero:SetHighlightColor({Red})");
        world.Frames(2);
        var after = pictures.Take();
        // Without a line somewhere in the picture, an unchanged face would mean nothing.
        Assert.NotEqual(before, after);
        Assert.Equal(Face(before), Face(after));

        // Cuts rows 64 to 97 and columns 60 to 99 out of a picture 160 wide.
        static Colour32[] Face(Colour32[] picture) => [.. picture.Chunk(160).Take(64..98).SelectMany(static row => row[60..100])];
    });

    [Fact]
    public void The_line_is_the_same_however_high_the_ground_lies() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(0.5f, 1.4f, 2.6f), new(0, 0.8f, 0));
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run($"hero:SetAnimationSpeed(0) hero:SetHighlightColor({Red})");
        var level = Take(0);
        // Guards the comparison: two pictures without a line would agree as well.
        Assert.InRange(level.Count(static isLine => isLine), 100, 1000);
        // Up to 3 pixels may differ, which leaves room for rounding in the larger coordinates.
        foreach (var height in new[] { -8, 16 })
            Assert.InRange(level.Zip(Take(height)).Count(static pixel => pixel.First != pixel.Second), 0, 3);

        // Ground, camera and hero move by the same height, so the view stays the same. For -8 the
        // ground is at -8.5 and the eye at -6.6. The result marks the pixels in the full red of
        // the line.
        bool[] Take(int height)
        {
            var (ground, eye) = (SceneObject.Find("Cube")!.Transform, SceneObject.Find("Camera")!.Transform);
            (ground.Position, eye.Position) = (new(0, height - 0.5f, 0), new(0.5f, height + 1.4f, 2.6f));
            world.Run($"hero:SetPositionXYZ(0, {height}, 0)");
            world.Frames(1);
            return Array.ConvertAll(pictures.Take(), static pixel => pixel is { R: 255, G: 0 });
        }
    });

    /// <summary>Seen from above, it lies between the thing and the ground.</summary>
    [Fact]
    public void Small_things_have_a_line_around_them() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        // The eye stands a little to the side, because a view straight down has no clear upper
        // edge.
        var pictures = new EntityPictures(160, 160, new(0, 2, 0.1f), new(0, 0, 0));
        world.Run("coin = spawn('coin', 5)");
        world.RunUntil("#ready == 1");
        var before = pictures.Take();
        world.Run($"coin:SetHighlightColor({Red})");
        Assert.NotEqual(before, pictures.Take());
    });

    /// <summary>The halo of a mage, over his head and before the sky.</summary>
    [Theory]
    [InlineData("")]
    [InlineData($"mage:SetHighlightColor({Red})")]
    [InlineData($"mage:StartColorFlash(0.4, 1, {Red}, {Red})")]
    [InlineData("mage:StartWaveFade(0.1, 2, 0.4, nil)")]
    [InlineData("mage:StartDissolve(0.05, 0, 1, Vector4.New(0.1, 1, 0, 0), 'effect/crumble.mat.ab', nil)")]
    [InlineData($"mage:SetMotionGhost(true, {Red}, 0.05, 5, 1)")]
    public void What_only_shines_hides_nothing_behind_it(string look) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(0, 1.8f, -4), new(0, 1.8f, 0));
        var sky = Halo();
        world.Run("mage = spawn('mage')");
        world.RunUntil("#ready == 1");
        world.Run(look);
        // Some frames into the effect, so that ghosts, waves and crumbling are under way when the
        // picture is taken.
        world.Frames(10);
        var halo = Halo();
        Assert.NotEqual(sky, halo);
        // Light can only be added to the sky. A darker channel would mean that the halo, or a copy
        // of it, has covered what is behind.
        Assert.All(halo.Zip(sky), static pair =>
            Assert.True(pair.First.R >= pair.Second.R && pair.First.G >= pair.Second.G && pair.First.B >= pair.Second.B));

        // Rows 72 to 87, a strip of 16 rows across the whole width.
        Colour32[] Halo() => pictures.Take()[(160 * 72)..(160 * 88)];
    });

    /// <summary>The shield of a mage, beside his body. No line is around who crumbles, nor around his shield.</summary>
    [Fact]
    public void Glass_stays_glass_on_whoever_grows_together() => engine.Run(() =>
    {
        // Has to come before the world, since a file reaches only clients that the game is
        // installed on afterwards.
        game.Write("shader/late.shader", """
            [shader Late]
            queue = 2600
            #include character.glsl
            void main() { oColour = Shaded(); }
            [pass 0 main]
            """);
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(0, 0.9f, -4), new(0, 0.9f, 0));
        var empty = Shield();
        world.Run("mage = spawn('mage')");
        world.RunUntil("#ready == 1");
        world.Run("mage:SetAnimationSpeed(0)");
        world.Frames(1);
        var glass = Shield();
        // That every pixel differs shows that the cut lies wholly on the shield.
        Assert.All(glass.Zip(empty), static pair => Assert.NotEqual(pair.First, pair.Second));

        // Goes from 1 to 0 by 0.1 a frame: nothing is there at first, after 5 frames half of it,
        // and with 10 more it is complete.
        world.Run("mage:StartDissolve(-0.1, 1, 0, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)");
        Assert.Equal(empty, Shield());
        world.Frames(5);
        // Half grown, the red of each pixel lies midway between the empty scene and the glass,
        // give or take 2.
        Assert.All(Shield().Zip(empty, glass), static pixel =>
            Assert.Equal((pixel.Second.R + pixel.Third.R) / 2f, pixel.First.R, 2f));
        var half = pictures.Take();
        world.Run($"mage:SetHighlightColor({Red})");
        // The highlight is set but must not show while he is still growing.
        Assert.Equal(half, pictures.Take());
        world.Frames(10);
        Assert.Equal(glass, Shield());
        world.Run("mage:RestoreMaterials()");
        Assert.Equal(glass, Shield());

        // Whoever has crumbled away is gone with his shield, also when others make him clear and solid again.
        world.Run("mage:StartDissolve(1, 0, 1, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)");
        world.Frames(3);
        world.Run("mage:SetAlphaByPropertyBlock(0.5) mage:SetAlphaByPropertyBlock(1)");
        Assert.Equal(empty, Shield());

        // Waves show all of him again.
        world.Run("mage:DisableHighlight() mage:StartWaveFade(0, 1, 9, nil)");
        world.Frames(2);
        // The shield was gone a moment ago, so a wave has to undo the crumbling for glass too.
        Assert.All(Shield().Zip(empty), static pair => Assert.NotEqual(pair.First, pair.Second));
        world.Run("mage:RestoreMaterials()");
        Assert.Equal(glass, Shield());

        // What only comes late in a picture is no glass.
        var shield = world.ModelOf("mage").ComponentsBelow<Renderer>().Single(static part => part.Name == "shield");
        shield.SharedMaterial = new Material(ShaderRegistry.Current.FindShader("Late")!);
        // Proves that the new material draws the shield before the next lines expect it to be
        // gone.
        Assert.NotEqual(empty, Shield());
        // With a step of 0 the value stays at its start of 1, so the shield remains crumbled away.
        world.Run("mage:StartDissolve(0, 1, 0, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)");
        Assert.Equal(empty, Shield());

        Colour32[] Shield()
        {
            var picture = pictures.Take();
            // Rows 60 to 89 and columns 112 to 125 of a picture 160 wide, where the shield hangs
            // beside the body.
            return [.. Enumerable.Range(60, 30).SelectMany(row => picture[(row * 160 + 112)..(row * 160 + 126)])];
        }
    });

    [Theory]
    [InlineData("hero", "")]
    [InlineData("hero", "hero:SetAlphaByPropertyBlock(0.3)")]
    [InlineData("hero", "hero:SetAlpha(0.3)")]
    [InlineData("hero", "hero:StartDissolve(-1, 1, 0, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil)")]
    [InlineData("knight", "hero:SetAlpha(0.3)")]
    public void The_line_stays_around_the_body_whatever_that_has_gone_through(string model, string before) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, -4), new(0, 0.8f, 0));
        var empty = pictures.Take();
        world.Run($"hero = spawn('{model}')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetAnimationSpeed(0) " + before);
        world.Frames(1);
        var plain = pictures.Take();
        world.Run($"hero:SetHighlightColor({Red})");
        world.Frames(1);
        var lined = pictures.Take(Path.Combine(AppContext.BaseDirectory, "line.png"));
        // A pixel belongs to the body if it differs from the empty scene, and to the line if the
        // highlight changes it. The line has to lie mostly outside: at most a fifth of the body
        // may change.
        var (body, onBody, around) = (0, 0, 0);
        for (var i = 0; i < plain.Length; i++)
        {
            var (isBody, isChanged) = (plain[i] != empty[i], plain[i] != lined[i]);
            body += isBody ? 1 : 0;
            onBody += isBody && isChanged ? 1 : 0;
            around += !isBody && isChanged ? 1 : 0;
        }

        Assert.InRange(around, 30, 1000);
        Assert.InRange(onBody, 0, body / 5);
    });

    [Fact]
    public void Scripts_hear_who_comes_into_view_and_leaves_it() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(64, 64, new(0, 1, -6), new(0, 1, 0));
        // The functions are set on one object but hear of all entities. Ids go in with a plus when
        // they come into view and with a minus when they leave it.
        world.Run("""
            log = {}
            local teller = Engine.SceneObject.New('Teller'):AddComponent(MonoVisible.BoundType())
            teller:SetVisibleFunction(function(id) log[#log + 1] = '+' .. id end)
            teller:SetInvisibleFunction(function(id)
                log[#log + 1] = '-' .. id
                if id == 10 then ghost:Release() end
            end)
            hero, cap = spawn('hero', 2, 7), spawn('gloomcap', 3, 8)
            """);
        world.RunUntil("#ready == 2");
        world.Run("cap:SetBlobShadow(true)");
        world.Frames(2);
        // The eye is at z = -6 and looks towards 0, so -50 is behind it. The release reports at
        // once and the move only with a later frame, which puts -8 before -7.
        world.Run("hero:SetPositionXYZ(0, 0, -50) cap:Release()");
        world.Frames(2);
        // Spawned out of sight, so 9 must not appear in the log, even if it gets the body that 8
        // has left.
        world.Run("hero = spawn('gloomcap', 3, 9) hero:SetPositionXYZ(0, 0, -50)");
        world.RunUntil("#ready == 3");
        world.Frames(2);
        Assert.Equal("+7 +8 -8 -7", world.Get<string>("table.concat(log, ' ')"));

        world.Run("log, ghost = {}, spawn('ghost', 3, 5)");
        world.RunUntil("ghost:UsesDefaultModel()");
        world.Run("ghost:SetBlobShadow(true)");
        world.Frames(2);
        world.Run("ghost:Reinit(6, 3, 'model/m_gloomcap', function() ready[4] = 1 end, false)");
        world.RunUntil("#ready == 4");
        world.Frames(2);
        // A change of model counts as leaving under the old id and coming under the new one. The
        // shadow adds no entries of its own.
        Assert.Equal("+5 -5 +6", world.Get<string>("table.concat(log, ' ')"));

        world.Run("ghost = spawn('ghost', 3, 10)");
        world.RunUntil("ghost:UsesDefaultModel()");
        world.Run("ghost:SetBlobShadow(true)");
        world.Frames(2);
        // Reinit reports 10 as gone, and the callback releases the ghost in the middle of that
        // call. Reinit has to notice it and must not give id 11 to an entity that is already
        // released, hence the -1.
        world.Run("ghost:Reinit(11, 3, 'model/m_gloomcap', nil, false) assert(ghost:GetGameId() == -1)");
    });

    [Fact]
    public void Scripts_hear_of_models_that_are_not_kept() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(64, 64, new(0, 1, -6), new(0, 1, 0));
        world.Run("""
            log = {}
            local teller = Engine.SceneObject.New('Teller'):AddComponent(MonoVisible.BoundType())
            teller:SetInvisibleFunction(function(id) log[#log + 1] = id end)
            hero, cap = spawn('hero', 2, 7), spawn('gloomcap', 3, 8)
            """);
        world.RunUntil("#ready == 2");
        world.Run("cap:SetBlobShadow(true)");
        world.Frames(2);
        // One is destroyed and the other released with a changed render queue. Both are reported
        // before the next frame, as the log is read right away.
        world.Run("entities:DestroyEntity(hero:GetManagerId()) cap:SetRenderQueue(2900) cap:Release()");
        Assert.Equal("7 8", world.Get<string>("table.concat(log, ' ')"));
    });

    [Fact]
    public void Who_leaves_the_screen_can_be_replaced_at_once() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(64, 64, new(0, 1, -6), new(0, 1, 0));
        world.Run("""
            local teller = Engine.SceneObject.New('Teller'):AddComponent(MonoVisible.BoundType())
            teller:SetInvisibleFunction(function()
                hero:Release()
                other = spawn('hero', 2, 8)
            end)
            hero = spawn('hero', 2, 7)
            """);
        world.RunUntil("#ready == 1");
        world.Frames(2);
        // This release calls the invisible function, which releases the same hero again and spawns
        // another. The inner call must do no harm, and just the new entity is left.
        world.Run("hero:Release()");
        world.RunUntil("#ready == 2");
        world.Run("assert(ready[2] == other and other:GetGameId() == 8 and entities:Count() == 1)");
    });
}
