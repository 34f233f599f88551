namespace UILib;

/// <summary>A mask in the shape of its whole rectangle, whatever picture the object shows.</summary>
public class Mask : Kelmo.Engine.Mask
{
    protected override void OnEnabled()
    {
        if (Graphic is Image image)
            image.UseWhiteSprite();
        base.OnEnabled();
    }
}
