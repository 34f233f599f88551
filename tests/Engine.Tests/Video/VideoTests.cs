/*
 * Plays real films through VideoPlayer and checks pictures, sound, looping, the release of
 * finished or destroyed players, and which addresses are refused. The constructor has ffmpeg write
 * a two-second film for each test, and Dispose deletes it. Test bodies run through
 * EngineThread.Run, and Step moves the engine on by frames. CaptureFrameRate sets how much film
 * time one step is worth, so that playback does not depend on the speed of the machine.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class VideoTests : IDisposable
{
    readonly EngineThread engine;
    /// <summary>
    /// The space in the name matters: as a URL it becomes %20, which the player has to turn back.
    /// </summary>
    readonly string file = Path.Combine(Path.GetTempPath(), $"film {Guid.NewGuid():N}.mp4");

    public VideoTests(EngineThread engine)
    {
        this.engine = engine;

        // One second red, one second half blue above green, with a tone.
        Make("color=red:s=64x48:r=30:d=1[a];color=blue:s=64x24:r=30:d=1[b];color=lime:s=64x24:r=30:d=1[c];"
            + "[b][c]vstack[d];[a][d]concat[v];sine=500:d=2[s]");
    }

    public void Dispose() => File.Delete(file);

    [Fact]
    public void A_film_fills_its_texture_picture_by_picture_and_brings_its_sound() => engine.Run(() =>
    {
        // Ten frames a second make each step 0.1 seconds of film.
        GameClock.CaptureFrameRate = 10;
        var player = new SceneObject("film").AddComponent<VideoPlayer>();
        var sound = player.SceneObject.AddComponent<AudioSource>();
        (player.Url, player.Sound, player.TargetTexture) = (file, sound, new RenderTexture(32, 32, 0));
        player.Prepare();
        Runtime.Current.Step();
        // Preparing alone must not start playback.
        Assert.True(player.IsPrepared);
        Assert.False(player.IsPlaying);
        player.Play();
        sound.Play();
        Step(5);
        // About 0.5 seconds have passed, which is in the red half; ten steps later it is about
        // 1.5, in the second half.
        Near(new Colour32(255, 0, 0, 255), Scenery.PixelOf(player.TargetTexture, 16, 16));
        Step(10);
        // Rows count from the bottom, so row 4 lies in the green half and row 28 in the blue one.
        Near(new Colour32(0, 255, 0, 255), Scenery.PixelOf(player.TargetTexture, 16, 4));
        Near(new Colour32(0, 0, 255, 255), Scenery.PixelOf(player.TargetTexture, 16, 28));
        Assert.True(player.IsPlaying);
        Assert.True(sound.IsPlaying);
        Step(10);
        // By now about 2.5 seconds have passed and the film of two seconds is over.
        Assert.False(player.IsPlaying);

        // It begins when its decoder has come so far.
        Assert.True(Patience.Until(
            () =>
            {
                Step(1);
                return !sound.IsPlaying;
            }));
        Assert.InRange(sound.Clip!.Length, 1.9f, 2.1f);
        EngineObject.DestroyNow(player.SceneObject);
    });

    [Fact]
    public void A_looping_film_goes_on_and_a_missing_one_is_never_prepared() => engine.Run(() =>
    {
        GameClock.CaptureFrameRate = 10;
        var player = new SceneObject("film").AddComponent<VideoPlayer>();
        (player.Url, player.Loop) = (new Uri(file).AbsoluteUri, true);
        player.Play();
        // 2.6 seconds are more than the film lasts, so it plays on only because it has begun
        // again.
        Step(26);
        Assert.True(player.IsPlaying);
        // Without a TargetTexture the player's own texture has the size of the film.
        Assert.Equal((64, 48), (player.Texture!.Width, player.Texture.Height));
        player.Stop();
        player.Url = "/no/such film.mp4";
        player.Play();
        Step(2);
        Assert.False(player.IsPrepared);
        EngineObject.DestroyNow(player.SceneObject);
    });

    [Fact]
    public void Films_that_are_over_leave_room_for_others() => engine.Run(() =>
    {
        // One step is a whole second, so four steps take the film past its end.
        GameClock.CaptureFrameRate = 1;
        for (var i = 0; i < 10; i++)
        {
            // The players are not destroyed, so each new film starts while the finished ones still
            // exist. It plays only if those have given back what they held.
            var player = new SceneObject("film").AddComponent<VideoPlayer>();
            player.Url = file;
            player.Play();
            Assert.True(player.IsPlaying);
            Step(4);
            Assert.False(player.IsPlaying);
        }
    });

    [Fact]
    public void A_film_whose_server_falls_silent_ends_with_its_player() => engine.Run(() =>
    {
        // Port 0 lets the system choose a free port, which LocalEndpoint knows once the server has
        // started.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var player = new SceneObject("film").AddComponent<VideoPlayer>();
        (player.Url, player.Sound) =
            ($"http://{server.LocalEndpoint}/film.mp4", player.SceneObject.AddComponent<AudioSource>());
        player.Play();
        // The player opens two connections, one for the pictures and one for the sound. Both get
        // no answer, so both readers are left waiting.
        using var pictures = Patience.Await(server.AcceptTcpClientAsync());
        using var sound = Patience.Await(server.AcceptTcpClientAsync());
        StreamReader[] requests = [new(pictures.GetStream()), new(sound.GetStream())];
        foreach (var request in requests)
            Assert.StartsWith("GET /film.mp4", Patience.Await(request.ReadLineAsync()));

        EngineObject.DestroyNow(player.SceneObject);

        foreach (var request in requests)
            Patience.Await(request.ReadToEndAsync());
    });

    [Fact]
    public void What_calls_itself_a_film_leads_to_no_other_file() => engine.Run(() =>
    {
        GameClock.CaptureFrameRate = 10;
        var list = file + ".mp4";
        // A playlist under a film's name, which points to the real film. The film itself is
        // playable, so a refusal can only come from the way it is addressed.
        File.WriteAllText(list, $"#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\nfile://{file}\n#EXT-X-ENDLIST\n");
        var player = new SceneObject("film").AddComponent<VideoPlayer>();
        foreach (var address in new[] { list, "crypto+file://" + file, "concat:" + file, "subfile,,start,0,end,0,,:" + file })
            Assert.False(Plays(address), address);
        File.Delete(list);

        Assert.True(Plays(file));
        // When FindFilm returns null, the file that has just played must be refused, both as a
        // path and as a file URL.
        ApplicationHost.FindFilm = static _ => null;
        Assert.False(Plays(file));
        Assert.False(Plays("file://" + file));
        EngineObject.DestroyNow(player.SceneObject);

        bool Plays(string address)
        {
            player.Url = address;
            player.Play();
            Step(2);
            var isPrepared = player.IsPrepared;
            // Stopping here lets the next address start anew and not inherit the prepared state.
            player.Stop();
            return isPrepared;
        }
    });

    static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    /// <summary>
    /// Compression and yuv420p shift colours slightly, so a distance below 12 passes: (250, 3, 2)
    /// is about 6 from pure red. Alpha is not compared.
    /// </summary>
    static void Near(Colour32 expected, Colour32 actual) => Assert.True(
        Vector3.Distance(
            new Vector3(expected.R, expected.G, expected.B), new Vector3(actual.R, actual.G, actual.B)) < 12,
        $"expected {expected}, got {actual}");

    void Make(string graph)
    {
        // The arguments are passed as a list, so the space in the file name needs no quotes.
        using var ffmpeg = Process.Start("ffmpeg", [
            "-v", "error", "-filter_complex", graph, "-map", "[v]", "-map", "[s]", "-pix_fmt", "yuv420p", file]);
        ffmpeg.WaitForExit();
        Assert.Equal(0, ffmpeg.ExitCode);
    }
}
