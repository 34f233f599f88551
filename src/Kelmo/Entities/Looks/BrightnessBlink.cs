namespace Kelmo;

/// <summary>Lets an entity blink, in the rhythm that the package gives to all.</summary>
sealed class BrightnessBlink : PassingLook
{
    BlinkTable table = BlinkTable.Empty;
    int frame;

    public void Start()
    {
        (table, frame) = (BlinkTable.OfPackage(), 0);
        if (table.Length > 0 && Looks.CanShine)
            Begin();
        else
            Stop();
    }

    protected override bool GoOn()
    {
        Looks.SetBrightness(table.BrightnessAt(++frame));
        return frame < table.Length;
    }

    protected override void TakeOff() => Looks.SetBrightness(null);
}
