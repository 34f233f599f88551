/*
 * Runs Lua scripts against the bindings for bundles, textures and shaders, with files that are
 * either shipped one by one or packed as a whole game. Most checks are asserts inside the scripts.
 * Both sides share one script host, so globals that one script or callback sets are read by later
 * scripts and by the conditions that are waited for. Files have to be in place before the first
 * script asks for them.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>What scripts take out of bundles.</summary>
public sealed class AssetScriptTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly ScriptHost host = new();

    public AssetScriptTests()
    {
        // Bindings come first, as scripts reach the engine only through them. The two managers are
        // released because the packed game test asserts that the shader registry is not loaded
        // yet, which an instance left by another test would break.
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();
        ModelResourceManager.ReleaseInstance();
        ShaderRegistry.ReleaseInstance();
    }

    public void Dispose()
    {
        host.State.Dispose();
        world.Dispose();
    }

    /// <summary>
    /// The scripts read the width back to tell which picture they were given, so files that must be
    /// told apart need different sizes.
    /// </summary>
    static byte[] Picture(int size) => new Texture2D(size, size).EncodePng();

    /// <summary>
    /// Steps the engine, then the batches, and then evaluates the condition in Lua. The text is put
    /// behind "return", so it must be a single expression, and it can name only globals, since the
    /// locals of earlier scripts are gone.
    /// </summary>
    void RunUntil(string condition) => world.RunUntil(() =>
    {
        Runtime.Current.Step();
        BatchManager.Current.Update();
        return host.RunScript<bool>("return " + condition);
    });

    [Fact]
    public void Pictures_are_decoded_once_and_have_a_stand_in()
    {
        world.Ship("/res/image/icon.png", Picture(8));
        world.Ship("/res/image/default.png", Picture(4));
        world.Ship("/res/image/broken.png", "no picture"u8.ToArray());
        world.Restart();
        host.RunScript("""
            local icon = BundleAssetHelper.LoadImageTexture('icon')
            assert(icon.Width == 8 and icon == BundleAssetHelper.LoadImageTexture('icon', true))
            local other = BundleAssetHelper.LoadImageTexture('missing', true)
            assert(other.Width == 4 and other == BundleAssetHelper.LoadImageTexture('default'))
            assert(BundleAssetHelper.LoadImageTexture('missing', true, 'icon') == icon)
            assert(BundleAssetHelper.LoadImageTexture('missing', true, 'missing too') == nil)
            assert(not pcall(BundleAssetHelper.LoadImageTexture))
            assert(BundleAssetHelper.LoadTexture('nothing.ab') == nil and BundleAssetHelper.LoadMaterial('nothing.ab') == nil)
            """);
    }

    [Fact]
    public void Assets_of_a_packed_game_reach_scripts()
    {
        using var game = new PackedGame();
        game.Write("effect/leaf.tex.png", Picture(8));
        game.Write("effect/ring.tex.png", Picture(16));
        game.Write("effect/leaf.mat.json", """{ "shader": "Effect/Add" }""");
        game.Write("ui/view/bag/bag.json", """{ "name": "bag" }""");
        game.Write("effect/lid.json", """{ "name": "lid" }""");
        // The last key lies at time 1, which is the clip length the script asserts later. The
        // middle part of the file name, "open", is the name the clip is asked for within lid.ab.
        game.Write("effect/lid.open.clip.json", """
            { "Curves": [{ "Path": "", "Property": "LocalPosition.X", "Curve": [[0, 0], [1, 1]] }] }
            """);
        game.Write("effect/lid.controller.json", """
            { "Layers": [{ "Name": "base", "States": [{ "Name": "shut" }] }] }
            """);
        game.Install(world);

        // The registry is kept in a global because the wait and the long script below use it. This
        // has to run before the shaders are loaded, as it asserts that nothing can be found yet.
        host.RunScript("""
            registry = ShaderRegistry.Instance()
            assert(not registry:IsLoaded() and registry:FindShader('Scene/Prop') == nil)
            assert(ShaderRegistry.New() ~= registry)
            """);
        var loads = 0;
        ShaderRegistry.Current.LoadShaders("shaders", () => loads++);
        RunUntil("registry:IsLoaded()");
        Assert.Equal(1, loads);
        host.RunScript("""
            local prop, fallback = registry:FindShader('Scene/Prop'), registry:GetFallbackShader()
            assert(prop ~= nil and fallback ~= nil and prop ~= fallback)
            assert(registry:FindShader('nothing') == fallback and registry:FindShader('nothing', false) == nil)
            assert(registry:GetReplacementShader(prop) == registry:FindShader('Scene/Transparent'))
            assert(registry:GetReplacementShader(fallback) == fallback and registry:GetReplacementShader(nil) == nil)
            registry:SetShaderMaximumLod('nothing', 200)
            assert(fallback.MaximumLod == 200 and prop.MaximumLod > 200)
            registry:SetFirstGlobalInt(1.9)
            registry:SetSecondGlobalInt(2)
            registry.mScriptShader = prop
            assert(registry.mScriptShader == prop and not pcall(registry.FindShader, registry))

            local material = BundleAssetHelper.LoadMaterial('effect/leaf.mat.ab')
            assert(material.Shader == registry:FindShader('Effect/Add'))
            assert(material == BundleAssetHelper.LoadMaterial('effect/leaf.mat.ab'))
            assert(material ~= BundleAssetHelper.LoadMaterial('effect/leaf.mat.ab', true))
            assert(BundleAssetHelper.LoadTexture('effect/leaf.tex.ab').Width == 8)
            assert(BundleAssetHelper.LoadImageTexture('missing').Width == 32)
            assert(BundleAssetHelper.LoadObjectAsset('ui/view/bag/bag.ab') ~= nil)
            assert(BundleAssetHelper.LoadObjectAsset('effect/leaf.tex.ab') == nil)

            assert(BundleAssetHelper.LoadAnimationClip('open', 'effect/lid.ab').Length == 1)
            assert(BundleAssetHelper.LoadAnimationClip('shut', 'effect/lid.ab') == nil)
            local animator = Engine.SceneObject.New('lid'):AddComponent(Engine.Animator.BoundType())
            local isSet, same = BundleAssetHelper.LoadAnimatorController('lid', 'effect/lid.ab', animator)
            assert(isSet and same == animator and animator.Controller ~= nil)
            assert(BundleAssetHelper.LoadAnimatorController('none', 'effect/lid.ab', animator) == false)

            names = { 'effect/ring.tex.ab', 'effect/leaf.tex.ab', 'effect/ring.tex.ab' }
            BundleBatchHelper.LoadTextures(names, function(list) textures = list end)
            BundleBatchHelper.LoadTexture('effect/leaf.tex.ab', 'leaf.tex', function(one) texture = one end)
            BundleBatchHelper.LoadTextures({ 'effect/ring.tex.ab', 'missing.ab' }, function() error('some are missing') end)
            BundleBatchHelper.LoadTextures({}, function() error('nothing was asked for') end)
            BundleBatchHelper.LoadTextures(nil, nil)
            assert(textures == nil and texture == nil)
            """);
        RunUntil("textures ~= nil and texture ~= nil");
        // The list keeps the order and the duplicates of the names: ring, leaf, ring gives widths
        // 16, 8, 16, with one texture at both 0 and 2. Asking again fills the local before the
        // next line reads it, so textures that are already loaded are handed over within the call.
        host.RunScript("""
            assert(textures.Length == 3 and textures:Get(0).Width == 16 and textures:Get(1).Width == 8)
            assert(textures:Get(0) == textures:Get(2) and texture.Width == 8)
            local again
            BundleBatchHelper.LoadTextures(names, function(list) again = list end)
            assert(again:Get(1) == textures:Get(1))
            """);
    }
}
