/*
 * Turns the source files of one bundle into its bytes. Build orders the files and hands them
 * either to AtlasFile as a whole or one by one to Add, which chooses a builder by the kind of
 * asset. Builders that refer to other assets run through the longer Add, which also gathers
 * Dependencies, so that list is complete only once Build has returned. BuildClips is a second way
 * in, for the animations of a model alone. What can be decoded is decoded once here, so that a
 * broken file is reported with its path.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Makes one bundle of its source files.</summary>
internal sealed class BundleBuilder(string name, SourceReader sources)
{
    /// <summary>In seconds.</summary>
    const float LongestWave = 60;

    /// <summary>
    /// Build and BuildClips both add to this one writer, so an instance serves for a single bundle.
    /// </summary>
    readonly BundleWriter bundle = new(name);

    /// <summary>Bundles that must be open before this one is used, in the order in which sources name them.</summary>
    public List<string> Dependencies { get; } = [];

    /// <summary>
    /// True sorts above false and the sort is stable: the file whose path without extension equals
    /// the bundle's name comes first, the others keep the order they were given in. Side files are
    /// left out, as they only describe another file.
    /// </summary>
    public byte[] Build(IReadOnlyList<string> paths)
    {
        // The file that bears the bundle's name holds the main asset.
        string[] files =
        [
            .. paths.Where(static path => !BundlePlan.IsSideFile(path))
                .OrderByDescending(path => BundlePlan.WithoutExtension(path) == name),
        ];
        // An atlas needs all its pictures at once to lay them out, so they do not pass through
        // Add.
        if (name.StartsWith("ui/atlas/", StringComparison.Ordinal))
        {
            AtlasFile.Add(bundle, name, files, sources);
            return bundle.ToArray();
        }

        // Compared in small letters: Icon.png and icon.jpg count as namesakes.
        if (BundlePlan.IsSearched(name))
            sources.WarnOfNamesakes(files, static path => NameOf(path).ToLowerInvariant());
        SourceException.ForAll(files, Add);
        return bundle.ToArray();
    }

    /// <summary>
    /// Writes the controller and the clips only; the meshes of the same model come from AddModel.
    /// </summary>
    public byte[] BuildClips(string path)
    {
        ClipFile.Add(bundle, path, sources.Model(path));
        return bundle.ToArray();
    }

    void Add(string path)
    {
        switch (AssetKinds.Of(path))
        {
            case AssetKind.Material:
                Add(path, AssetKind.Material, MaterialFile.Build);
                break;
            case AssetKind.Clip:
                Add(path, AssetKind.Clip, MotionFile.BuildClip, MotionFile.NameOf(path));
                break;
            case AssetKind.Controller:
                Add(path, AssetKind.Controller, MotionFile.BuildController, MotionFile.NameOf(path));
                break;
            case AssetKind.Scene:
                AddScene(path);
                break;
            // Must stand before the plain template case, which would otherwise take models too.
            // The condition holds for both kinds.
            case AssetKind.Template or AssetKind.Mesh when GltfModel.IsModel(path):
                AddModel(path);
                break;
            case AssetKind.Template:
                Add(path, AssetKind.Template,
                    static (path, sources, references) => ObjectFile.Build(path, sources, references));
                break;
            case AssetKind.Texture:
                bundle.Add(NameOf(path), AssetKind.Texture, AssetIds.Of(path),
                    PictureFile.Read(sources, path).ToArray());
                break;
            case AssetKind.Shader:
                // The text is parsed only to find mistakes; what goes into the bundle is the built
                // text, unchanged.
                bundle.Add(NameOf(path), AssetKind.Shader, AssetIds.Of(path), Checked(path, ShaderText.Build(path, sources),
                    static text => ShaderFile.Read(Encoding.UTF8.GetString(text), "with what it includes")));
                break;
            case AssetKind.Sound:
                var sound = Checked(path, sources.Bytes(path), bytes => CheckLength(path, SoundFile.Read(bytes)),
                    "; save it as Ogg Vorbis, or as a wave file with 16 bits");
                // Comes after decoding has succeeded, and only warns: a sound that lacks its end
                // can still be played.
                CutFile.Check(path, sound, sources);
                bundle.Add(NameOf(path), AssetKind.Sound, AssetIds.Of(path), sound,
                    isPacked: path.EndsWith(".wav", StringComparison.Ordinal));
                break;
            case AssetKind.Font:
                bundle.Add(NameOf(path), AssetKind.Font, AssetIds.Of(path),
                    path.EndsWith(".json", StringComparison.Ordinal) ? SystemFont(path)
                        : Checked(path, sources.Bytes(path), static bytes => FontFace.Read(bytes)),
                    isPacked: false);
                break;
            case AssetKind.Text:
                bundle.Add(NameOf(path), AssetKind.Text, AssetIds.Of(path),
                    path.EndsWith(".map.txt", StringComparison.Ordinal) ? TerrainMap.Build(path, sources) : sources.Bytes(path));
                break;
            // A .glsl file falls through without an asset of its own. Any other file of unknown
            // kind stops the build.
            case null when Path.GetExtension(path) != ".glsl":
                throw new SourceException(path, 0, "nobody knows what to make of this file: "
                    + "models are .glb, pictures .png or .jpg, sounds .ogg or .wav, fonts .ttf or .otf, in small letters");
        }
    }

    /// <summary>
    /// Runs a builder that may refer to other assets, and notes the bundles it named.
    /// </summary>
    void Add(string path, AssetKind kind, Func<string, SourceReader, ReferenceList, byte[]> build, string? assetName = null)
    {
        var references = new ReferenceList(name, sources);
        var data = build(path, sources, references);
        // The builder fills the reference list while it runs, so the list may be read only after
        // it.
        bundle.Add(assetName ?? NameOf(path), kind, AssetIds.Of(path), data, references.ToArray());
        // Adds only what is new, and each name once: with a and b known, the names b, c, c add a
        // single c.
        Dependencies.AddRange(references.Bundles.Except(Dependencies));
    }

    void AddScene(string path)
    {
        // Set by the callback below while Add runs, so it can be read only after that call.
        NavigationMesh? ground = null;
        Add(path, AssetKind.Scene, (path, sources, references) => ObjectFile.Build(
            path, sources, references, root =>
            {
                // The check takes the finished ground, so the ground has to be built before it.
                var shape = new SceneShape(root, sources, references);
                ground = SceneGround.Add(root, shape, path, sources, references);
                SceneCheck.Run(root, shape, path, ground, sources);
            }));
        // A scene without ground gets no navigation asset. With one, the asset shares the scene's
        // name but has its own id.
        if (ground is { } mesh)
            bundle.Add(NameOf(path), AssetKind.Navigation, SceneGround.Id(path), mesh.ToArray());
    }

    void AddModel(string path)
    {
        // A character gives a template besides its meshes, any other model its meshes alone.
        var model = sources.Model(path);
        if (model.IsCharacter)
            Add(path, AssetKind.Template,
                static (path, sources, references) => new ModelFile(path, sources, references).Build());
        foreach (var mesh in model.Meshes)
        {
            // The skin comes from the first node that shows the mesh; it is null where no node
            // does or that node has none.
            var skin = mesh.VisualParents.FirstOrDefault()?.Skin;
            bundle.Add(mesh.Name, AssetKind.Mesh, AssetIds.Of(path, model.PartName(mesh)),
                model.MeshData(mesh, skin).ToArray());
        }
    }

    /// <summary>The game reads a wave file as a whole before it goes on, and others while they play.</summary>
    void CheckLength(string path, AudioClip sound)
    {
        if (sound.IsLoaded && sound.Length > LongestWave)
            sources.Warn(new SourceValue(path, 0),
                "a wave file of more than a minute stops the game when it begins; save it as Ogg Vorbis, .ogg");
    }

    /// <summary>What the engine could not read in the game is said now.</summary>
    static byte[] Checked(string path, byte[] bytes, Action<byte[]> read, string advice = "")
    {
        // Hands back the same bytes when they can be read. Any failure but a lack of memory
        // becomes an error at the file, and the last dot goes so that advice can follow: "Bad
        // head." turns into "Bad head; save it as ...".
        try
        {
            read(bytes);
            return bytes;
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            throw new SourceException(path, 0, exception.Message.TrimEnd('.') + advice);
        }
    }

    /// <summary>A font that the system has installed, so that no game has to carry one in its sources.</summary>
    byte[] SystemFont(string path)
    {
        var file = sources.Json(path);
        var wanted =
            file.Find("system") ?? throw file.Error("a font file needs \"system\", the name of an installed font file");
        // Searched in this order with all their subfolders, and the first hit wins. A folder that
        // does not exist is skipped, since listing it would throw.
        string[] folders = ["/usr/share/fonts", "/usr/local/share/fonts"];
        var found = folders.Where(Directory.Exists)
            .SelectMany(folder =>
                Directory.EnumerateFiles(folder, wanted.Text(), SearchOption.AllDirectories)).FirstOrDefault();
        return found != null ? File.ReadAllBytes(found)
            : throw wanted.Error($"no font file {wanted.Text()} is installed");
    }

    /// <summary>Up to the first dot: what stands between it and the extension only tells kinds apart.</summary>
    static string NameOf(string path) => Path.GetFileName(path).Split('.')[0];
}
