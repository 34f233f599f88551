/*
 * Plays a film through a render texture into the raw image of the same object. Creation finds the
 * image and borrows the texture; each enabling starts a routine that makes the player once,
 * prepares it, and only then puts the texture into the image. Destruction removes the player and
 * the sound and gives the texture back.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Plays a film in the raw image beside it, from the front each time it is switched on.</summary>
public class VideoBehaviour : ScriptComponent
{
    const int Width = 1600, Height = 720;

    public string videoUrl = "";
    public bool loopPlay;
    public bool audioSound;

    VideoPlayer? player;
    AudioSource? sound;
    RenderTexture? screen;
    UILib.RawImage? image;

    protected override void OnCreated()
    {
        image = SceneObject.FindComponent<UILib.RawImage>();
        screen = RenderTexture.GetTemporary(Width, Height, 0);
    }

    protected override void OnEnabled() => StartRoutine(Play());

    protected override void OnDestroyed()
    {
        Destroy(player);
        Destroy(sound);
        // A later film may have put its own texture here, which must stay.
        if (image != null && image.Texture == screen)
            image.Texture = null;
        if (screen != null)
            RenderTexture.ReleaseTemporary(screen);
    }

    IEnumerator Play()
    {
        // Whoever added the component sets its fields first.
        yield return null;
        Application.RunInBackground = true;
        // The fields are read only while the player is made; changing them afterwards has no
        // effect on it.
        if (player == null)
            player = MakePlayer();
        player.Prepare();
        // Until then the image keeps its former picture.
        while (!player.IsPrepared)
            yield return null;
        if (image != null)
        {
            EndEarlierFilms();
            image.Texture = screen;
        }

        player.Play();
        if (sound != null)
            sound.Play();
    }

    /// <summary>Later ones may be on their way.</summary>
    void EndEarlierFilms()
    {
        // Stops at this component: of films A, B and C, a ready B ends A and leaves C.
        foreach (var film in SceneObject.Components<VideoBehaviour>().TakeWhile(film => film != this))
            DestroyNow(film);
    }

    VideoPlayer MakePlayer()
    {
        var made = SceneObject.AddComponent<VideoPlayer>();
        (made.Url, made.Loop, made.PlaysOnStart, made.TargetTexture) = (videoUrl, loopPlay, false, screen);
        if (audioSound)
        {
            sound = SceneObject.AddComponent<AudioSource>();
            (sound.PlaysOnStart, made.Sound) = (false, sound);
        }

        return made;
    }
}
