using System.Collections.Frozen;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The shaders of the client by name. All come from one bundle; others may add their own. An unknown name gives the
/// fallback shader to those who want it.
/// </summary>
public partial class ShaderRegistry : Singleton<ShaderRegistry>
{
    const string FallbackName = "Fallback";

    static readonly FrozenDictionary<string, string> transparentVariants = new Dictionary<string, string>
    {
        ["Character/Standard"] = "Character/Transparent",
        ["Character/Armour"] = "Character/Transparent",
        ["Monster/Standard"] = "Monster/Transparent",
        ["Monster/Marked"] = "Monster/Transparent",
        ["Scene/Prop"] = "Scene/Transparent",
        ["Scene/House"] = "Scene/Transparent",
        ["Scene/Ground"] = "Scene/Ground Transparent",
        ["Scene/Plant"] = "Scene/Ground Transparent",
    }.ToFrozenDictionary(StringComparer.Ordinal);

    static readonly int firstGlobalInt = Shader.PropertyId("_ScriptValue1");
    static readonly int secondGlobalInt = Shader.PropertyId("_ScriptValue2");

    readonly Dictionary<string, Shader> shaders = new(StringComparer.Ordinal);
    Shader? fallback;
    bool isLoaded;

    /// <summary>All shaders of the bundle are registered, or cannot be had.</summary>
    public delegate void ShaderFindComplete();

    public delegate void AllShaderFindComplete(object[] assets);

    /// <summary>For scripts alone.</summary>
    public Shader? mScriptShader { get; set; }

    /// <summary>Once the bundle is loaded; it never becomes false again.</summary>
    public bool IsLoaded() => isLoaded;

    /// <summary>Null until a loaded bundle holds it.</summary>
    public Shader? GetFallbackShader() => fallback;

    /// <summary>Null for an unknown name without fallback.</summary>
    public Shader? FindShader(string? name, bool useFallback = true)
    {
        if (!string.IsNullOrEmpty(name) && shaders.TryGetValue(name, out var shader))
            return shader;
        if (!useFallback)
            return null;
        ClientLog.Error("There is no shader {0}.", name);
        return fallback;
    }

    /// <summary>A shader that the client brings along, unless a game has one of that name.</summary>
    internal Shader FindOwn(string name, string fileName)
    {
        var shader = FindShader(name, useFallback: false).OrNull();
        if (shader == null)
        {
            shader = ShaderHost.ReadEmbedded(typeof(ShaderRegistry).Assembly, fileName);
            RegisterShader(shader);
        }

        return shader;
    }

    /// <summary>The transparent variant of a shader, or the shader itself when it has none.</summary>
    public Shader? GetReplacementShader(Shader? shader) =>
        shader != null && transparentVariants.TryGetValue(shader.Name, out var name)
            ? FindShader(name, useFallback: false).OrNull() ?? shader
            : shader;

    public void SetGlobalMaximumLod(int lod)
    {
        Shader.GlobalMaximumLod = lod;
        ClientLog.Info("Greatest level of detail of all shaders: {0}", lod);
    }

    /// <summary>An unknown name means the fallback shader.</summary>
    public void SetShaderMaximumLod(string? name, int lod)
    {
        if (FindShader(name) is { } shader)
            shader.MaximumLod = lod;
    }

    public void SetFirstGlobalInt(int value) => Shader.SetGlobalInt(firstGlobalInt, value);

    public void SetSecondGlobalInt(int value) => Shader.SetGlobalInt(secondGlobalInt, value);

    /// <summary>Lets code that does not know the registry find shaders in it.</summary>
    internal void InstallLookupHook() => ShaderLookupHook.Current.FindShader = FindShader;

    /// <summary>A shader takes the place of another one of its name.</summary>
    internal void RegisterShader(Shader? shader)
    {
        if (shader != null && shader.Name.Length > 0)
            shaders[shader.Name] = shader;
    }

    internal void RegisterAll(Bundle bundle)
    {
        foreach (var shader in bundle.LoadAll(typeof(Shader)))
            RegisterShader((Shader)shader);
    }

    /// <summary>Once the new ones are here: those that only an earlier file had.</summary>
    internal void ForgetOutdated()
    {
        foreach (var (name, shader) in shaders)
            if (shader.IfCurrent() == null)
                shaders.Remove(name);
    }

    /// <summary>
    /// Loads the bundle and calls back when its shaders are registered, or when that has failed: those of before are then still
    /// there.
    /// </summary>
    internal void LoadShaders(string bundleName, ShaderFindComplete? callback = null)
    {
        ClientLog.Info("Loading the shaders of {0}", bundleName);
        var batch = BatchManager.Current.CreateBatch(batch => OnLoaded(batch, callback));
        batch.Name = "Shaders";
        var path = ClientPaths.ResourceUrl(bundleName + PackageLayout.BundleExtension);
        BatchManager.Current.AddToBatch(batch, path, DownloadPriority.DownloadPRI_High);
        batch.Seal();
    }

    void OnLoaded(LoadBatch batch, ShaderFindComplete? completed)
    {
        if (LoadBatch.CheckSucceeded(batch))
            Take(batch.Handles[0].Loader.LoadAllAssets()!);
        completed?.Invoke();
    }

    void Take(object[] assets)
    {
        foreach (var shader in assets.OfType<Shader>())
        {
            RegisterShader(shader);
            if (shader.Name == FallbackName && fallback.IfCurrent() == null)
                fallback = shader;
            if (!shader.IsSupported)
                ClientLog.Warning("The shader {0} does not work on this device.", shader.Name);
        }

        isLoaded = true;
    }
}
