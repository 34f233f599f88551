using Kelmo.Engine;

namespace Kelmo;

// Where pictures come from. Of each atlas one use is counted, as long as the text lives.
public partial class UIRichText
{
    /// <summary>The keys of the atlases, by their names.</summary>
    readonly Dictionary<string, string> atlases = new(StringComparer.Ordinal);

    /// <summary>Atlases that could not be had. The next text asks for them again.</summary>
    readonly HashSet<string> missingAtlases = new(StringComparer.Ordinal);

    readonly List<UILib.Image> moving = [];
    int builtCount;
    int buildNumber;
    int missingPictures;
    bool showsStandIns;
    float lastMove;

    /// <summary>Pictures that are still on their way for it have nobody to come to.</summary>
    void ForgetBuild()
    {
        buildNumber++;
        missingPictures = builtCount = 0;
    }

    RenderElement Measure(RichSpriteElement picture)
    {
        var name = picture.SpriteNames![0];
        var sprite = USE_ASYNC_LOAD_SPRITE ? FindOrRequest(picture.Atlas, name) : Load(picture.Atlas, name);
        showsStandIns |= USE_ASYNC_LOAD_SPRITE && !atlases.ContainsKey(picture.Atlas);

        // Once a text is shown, nobody can be told that its atlas came without the picture.
        var isStandIn = USE_ASYNC_LOAD_SPRITE && sprite == null;
        if (isStandIn)
            sprite = Load(DEFAULT_IMAGE_ATLAS, DEFAULT_IMAGE_SPRITE).OrNull() ?? UILib.Image.WhiteSprite;
        else if (sprite == null && (picture.Width == 0 || picture.Height == 0))
            throw new InvalidOperationException($"The atlas {picture.Atlas} has no {name} to take the size of");
        return new RenderElement
        {
            Source = picture,
            Sprite = sprite,
            Width = picture.Width != 0 || isStandIn ? picture.Width : (int)sprite!.Rect.Width,
            Height = picture.Height != 0 || isStandIn ? picture.Height : (int)sprite!.Rect.Height,
        };
    }

    /// <summary>The text that a copy was made of may end before it.</summary>
    void KeepPictures(List<SceneObject> lines)
    {
        foreach (var image in lines.SelectMany(static line => line.ComponentsBelow<UILib.Image>(inactive: true)))
        {
            if (image is not { atlas: { } atlas, spriteList: [var name, ..] })
                continue;
            Load(atlas, name);
            if (image.CurrentSpriteName() != null)
                moving.Add(image);
        }
    }

    Sprite? Load(string atlas, string name)
    {
        var manager = UIResManager.Current;
        if (atlases.ContainsKey(atlas))
            return manager.FindSprite(atlas, name);
        try
        {
            var sprite = manager.GetSprite(atlas, name, out var key);
            Keep(atlas, key);
            return sprite;
        }
        catch (FileNotFoundException)
        {
            return null;
        }
    }

    Sprite? FindOrRequest(string atlas, string name)
    {
        var manager = UIResManager.Current;
        if (!atlases.ContainsKey(atlas) && !missingAtlases.Contains(atlas))
        {
            var build = buildNumber;
            missingPictures++;
            manager.GetSpriteOrRequest(
                atlas, name, request => TakePicture(build, atlas, request.key), () => LeaveOut(build, atlas), out var key);
            if (key != null)
                missingPictures--;
            Keep(atlas, key);
        }

        return manager.FindSprite(atlas, name);
    }

    void TakePicture(int build, string atlas, string key)
    {
        Keep(atlas, key);
        CountPicture(build);
    }

    /// <summary>The other pictures do not wait for it.</summary>
    void LeaveOut(int build, string atlas)
    {
        missingAtlases.Add(atlas);
        CountPicture(build);
    }

    void CountPicture(int build)
    {
        if (this == null || build != buildNumber)
            return;
        missingPictures--;
        if (missingPictures == 0 && !isBuilding)
            Show(builtCount);
    }

    void Keep(string atlas, string? key)
    {
        if (key != null && (this == null || !atlases.TryAdd(atlas, key)))
            UIResManager.Current.ReleaseAsset(key);
    }

    void ReleaseAtlases()
    {
        foreach (var key in atlases.Values)
            UIResManager.Current.ReleaseAsset(key);
        atlases.Clear();
    }

    void MovePictures()
    {
        if (moving.Count == 0 || GameClock.RealTime - lastMove <= frameInterval)
            return;
        lastMove = GameClock.RealTime;
        foreach (var image in moving)
        {
            if (image == null || !atlases.ContainsKey(image.atlas!))
                continue;
            image.Sprite = UIResManager.Current.FindSprite(image.atlas!, image.CurrentSpriteName()!);
            image.NextSprite();
        }
    }
}
