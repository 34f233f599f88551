/*
 * Generates the asset files of a game folder from code, in parts chosen on the command line. The
 * catalogue of models and the painted palette are made first, since several parts share them. Each
 * part then writes its files to paths from Place, which creates the folders on the way. Scenes and
 * pictures meet in MakeScene, because both need the same painted ground. Music and loading
 * pictures go through ffmpeg, which must be installed.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Makers;

const string Help = """
    dotnet run --project tools/Makers -c Release -- GAME [part...]
      Makes the models, pictures, scenes and sounds of the sample game in the folder GAME.
      Parts: models, scenes, pictures, sounds. Without one, all. Scenes overwrite what was edited by hand.
      "defaults" makes what every game needs and few bring: loading pictures, the shadow disc, grass, rain and snow;
      "sheet" a picture of every model in every clip.
    """;

if (args.Length == 0 || args[0].StartsWith('-'))
{
    Console.WriteLine(Help);
    return 2;
}

var game = args[0];
// Scenes look models up by name; two models with the same name would throw here.
var models = Catalogue.Models().ToDictionary(static model => model.Name);
var palette = Palette.Paint();
// Numbers the files of the dresses from 1 to 8 in the order of the list below, so reordering the
// pairs gives players other clothes under the same number. Each file is the palette repainted with
// red replaced by the cape's ink and teal by the coat's.
var dresses = 0;
if (Wants("models"))
{
    foreach (var model in models.Values)
        GltfFile.Write(model, Place(SceneFile.IsCharacter(model.Name) ? "model" : "prop", model.Name + ".glb"));
    palette.Save(Place("texture", "palette.png"));

    // Capes and coats of players.
    foreach (var (cape, coat) in ((Ink, Ink)[])[(Ink.Red, Ink.Teal), (Ink.Navy, Ink.Cream), (Ink.Gold, Ink.Violet),
        (Ink.Violet, Ink.LeafFresh), (Ink.Leaf, Ink.Leather), (Ink.Pink, Ink.Navy), (Ink.Snow, Ink.Cap),
        (Ink.Night, Ink.LeafGold)])
        Palette.Paint(ink => ink == Ink.Red ? cape : ink == Ink.Teal ? coat : ink)
            .Save(Place("ui/texture/dress", $"{++dresses}.png"));
}

// MakeScene checks again which of the two parts is wanted; this test spares the other runs the
// work of building and painting the lands.
if (Wants("scenes") || Wants("pictures"))
{
    MakeScene(new Village(), "\"position\": [32, 8.5, -58], \"rotation\": [20, 0, 0]",
        new Vector3(33.5f, 4.2f, -47.5f), -10, 8);
    MakeScene(new Glade(), "\"position\": [33, 7, -56], \"rotation\": [18, 356, 0]", new Vector3(37, 4.6f, -55), -12,
        9);
}

if (Wants("pictures"))
{
    foreach (var (name, picture, border) in PanelArt.All())
    {
        picture.Save(Place("ui/atlas/common", name + ".png"));
        // Pictures with a border get a JSON file beside them that gives the same width for all
        // four sides.
        if (border > 0)
            File.WriteAllText(Place("ui/atlas/common", name + ".png.json"),
                $"{{ \"border\": [{border}, {border}, {border}, {border}] }}\n");
    }

    foreach (var (name, picture) in PanelArt.Effects().Concat(EffectSheets.All()))
        picture.Save(Place("effect", name + ".tex.png"));
    Moods.Evening().Save(Place("ui/texture/moods", "evening.png"));
    GltfFile.Write(Flat("disc", 2), Place("prop", "disc.glb"));
    foreach (var (name, picture) in Icons.All(models, palette))
        picture.Save(Place("ui/atlas/icons", name + ".png"));
    foreach (var (name, picture) in Digits.All())
        picture.Save(Place("ui/atlas/digits", name + ".png"));
}

if (Wants("sounds"))
{
    foreach (var (name, sound) in SoundBook.Effects())
        sound.Save(Place("sound", name + ".wav"));
    // The WAV is a go-between in the current folder, not in the game's. If ffmpeg fails, Run
    // throws and the file stays behind.
    SoundBook.Music().Save("music.wav");
    Run("ffmpeg", "-v", "error", "-y", "-i", "music.wav", "-c:a", "libvorbis", "-q:a", "3", "-fflags", "+bitexact",
        Place("sound", "loading.ogg"));
    File.Delete("music.wav");
}

// Asked of the arguments directly, not through Wants, so a run without parts leaves the defaults
// out. The same goes for the sheet.
if (args.Contains("defaults"))
{
    foreach (var (name, picture) in PanelArt.Loading())
        picture.Save(Place("ui/loading_tex", name + ".png"));
    PanelArt.Hills().Save(Place("loading", "bg0.png"));
    PanelArt.Shadow().Save(Place("texture", "shadow.png"));
    PanelArt.Grass().Save(Place("image", "grass.png"));
    foreach (var (name, picture) in PanelArt.OfEntities())
        picture.Save(Place("effect", name + ".tex.png"));
    GltfFile.Write(Flat("shadow", 1), Place("prop", "shadow.glb"));
    MakeWeather("rain", WeatherArt.Rain(), WeatherMeshes.Drops(), WeatherMeshes.Splashes());
    MakeWeather("snow", WeatherArt.Snow(), WeatherMeshes.Flakes(), WeatherMeshes.Patches());
    foreach (var (name, picture) in WeatherArt.Surfaces())
        picture.Save(Place("texture", name + ".png"));
}

if (args.Contains("sheet"))
    ContactSheet.Photograph(models.Values, palette).Save(Place("", "sheet.png"));
return 0;

// With the folder alone, all four ordinary parts are wanted; as soon as a part is named, just
// those named. The first argument is skipped so that a folder called "models" does not count as a
// part.
bool Wants(string part) => args.Length == 1 || args[1..].Contains(part);

// Creates the folder before giving the path, because the code that saves to it expects the folder
// to exist.
string Place(string folder, string name)
{
    Directory.CreateDirectory(Path.Combine(game, folder));
    return Path.Combine(game, folder, name);
}

void MakeWeather(string name, IEnumerable<(string Name, Picture Picture)> pictures, params Model[] meshes)
{
    foreach (var (file, picture) in pictures)
        picture.Save(Place("weather/" + name, file + ".png"));
    foreach (var mesh in meshes)
        GltfFile.Write(mesh, Place("weather/" + name, mesh.Name + ".glb"));
}

void MakeScene(Land land, string camera, Vector3 eye, float yaw, float pitch)
{
    // Painting includes the shadows of everything placed, so the land must have all its placements
    // by now. A placement whose model is not in the catalogue throws.
    var ground = land.Paint(models);
    if (Wants("scenes"))
    {
        GltfFile.Write(land.MakeGround(), Place("scene/" + land.Name, "ground.glb"));
        GltfFile.Write(land.MakeWater(), Place("scene/" + land.Name, "water.glb"));
        ground.Save(Place("scene/" + land.Name, "ground.png"));
        File.WriteAllText(Place("scene", land.Name + ".json"), SceneFile.Write(land, camera));
        File.WriteAllLines(Place("scene", land.Name + ".map.txt"), land.Map());
    }

    if (!Wants("pictures"))
        return;
    // The ground carries its shadows in alpha, which the photographer's textures ignore, so Shaded
    // works them into the colour first.
    var exhibits = new List<Exhibit> { new(land.MakeGround().Shapes[0], Matrix4x4.Identity, Land.Shaded(ground)) };
    foreach (var thing in land.Placements)
        foreach (var shape in models[thing.Model].Shapes)
            exhibits.Add(new Exhibit(shape, Pose.Turn(0, thing.Yaw, 0, thing.Place, thing.Scale), palette));
    // Water comes last because it is translucent: it blends with what is already drawn and does
    // not write its depth.
    exhibits.Add(new Exhibit(land.MakeWater().Shapes[0], Matrix4x4.Identity, palette, 0.62f));
    new Photographer(1280, 720) { HazeDistance = 75 }.Sky(Palette.Rgb(0xFBE3B6), Palette.Rgb(0x86BFC8))
        .Take(exhibits, eye, yaw, pitch).Save(land.Name + ".png");
    // The PNG lies in the current folder until ffmpeg has turned it into the JPEG of the loading
    // screen.
    Run("ffmpeg", "-v", "error", "-y", "-i", land.Name + ".png", "-q:v", "3", Place("loading", land.Name + ".jpg"));
    File.Delete(land.Name + ".png");
}

// A square on the ground that shows the whole of its texture.
static Model Flat(string name, float size)
{
    // The square lies 0.03 above its origin, so it does not share a plane with flat ground at that
    // height.
    var (shape, half, up) = (new Shape(name), size / 2, 0.03f);
    // The texture's U follows x and its V follows z, from (0, 0) at a to (1, 1) at c. Both
    // triangles share the diagonal from a to c and run the same way round, so they face the same
    // side.
    var (a, b, c, d) =
        (new Vector3(-half, up, -half), new Vector3(-half, up, half), new Vector3(half, up, half),
        new Vector3(half, up, -half));
    shape.Triangle(a, b, c, Vector2.Zero, Vector2.UnitY, Vector2.One);
    shape.Triangle(a, c, d, Vector2.Zero, Vector2.One, Vector2.UnitX);
    return new Model(name, name, [shape]);
}

static void Run(string program, params string[] words)
{
    // The words go over as separate arguments, so paths with spaces need no quotes. Waiting
    // matters: callers delete the input file right afterwards.
    using var process = Process.Start(program, words);
    process.WaitForExit();
    if (process.ExitCode != 0)
        throw new InvalidOperationException($"{program} failed");
}
