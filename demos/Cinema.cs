/*
 * Shows a looping film on a quad in front of a wall, with its sound placed at the screen. Build
 * sets up the camera and the room, then joins the parts: the player writes pictures into a render
 * texture that the screen's material shows, and sends its sound to an audio source on the same
 * object. Film supplies the path and has ffmpeg make the file if it is missing.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Cinema : Demo
{
    public override string Summary => "a film on a wall, with its sound coming from there; ffmpeg makes the film first";

    public override void Build()
    {
        // The listener sits on the camera, so the sound is heard from where the viewer stands.
        var eye = new SceneObject("Camera", typeof(Camera), typeof(AudioListener));
        eye.Transform.Position = new Vector3(-3, 1.8f, -7);
        eye.Transform.LookAt(new Vector3(0, 1.8f, 0));
        new SceneObject("Sun", typeof(Light)).Transform.EulerAngles = new Vector3(50, 30, 0);
        Block(new Vector3(0, -0.5f, 0), new Vector3(14, 1, 14), new Colour(0.4f, 0.38f, 0.35f));
        Block(new Vector3(0, 2, 0.3f), new Vector3(9, 4, 0.4f), new Colour(0.6f, 0.55f, 0.5f));

        // The wall's front is at z = 0.3 - 0.2 = 0.1, so the screen at 0.05 is just before it and
        // is not hidden. Its 5.6 by 3.15 keeps the film's 16:9.
        var screen = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        (screen.Transform.Position, screen.Transform.LocalScale) =
            (new Vector3(0, 2, 0.05f), new Vector3(5.6f, 3.15f, 1));
        var film = new RenderTexture(1280, 720, 0);
        ((MeshRenderer)screen.FindComponent(typeof(MeshRenderer))!).SharedMaterial =
            new Material(Shader.Find("Unlit")!) { MainTexture = film };

        var sound = screen.AddComponent<AudioSource>();
        (sound.SpatialBlend, sound.MinDistance) = (1, 4);
        var player = screen.AddComponent<VideoPlayer>();
        (player.Url, player.Loop, player.Sound, player.TargetTexture) = (Film(), true, sound, film);
        player.Play();
        sound.Play();
    }

    static string Film()
    {
        var path = Path.Combine(Path.GetTempPath(), "kelmo-cinema.mp4");
        // A film from an earlier start is used again, so changed arguments below take effect only
        // once that file is deleted.
        if (!File.Exists(path))
        {
            using var ffmpeg = Process.Start("ffmpeg", [
                "-v", "error", "-f", "lavfi", "-i", "testsrc2=s=1280x720:r=30:d=10",
                "-f", "lavfi", "-i", "sine=330:b=4:d=10",
                "-pix_fmt", "yuv420p", path]);
            // The player is given the path next, so the file has to be complete by then.
            ffmpeg.WaitForExit();
        }

        return path;
    }

    static void Block(Vector3 position, Vector3 size, Colour colour)
    {
        var block = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        (block.Transform.Position, block.Transform.LocalScale) = (position, size);
        ((MeshRenderer)block.FindComponent(typeof(MeshRenderer))!).Material!.Colour = colour;
    }
}
