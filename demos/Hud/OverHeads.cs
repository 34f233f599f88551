/*
 * Puts names and flying numbers above the villagers and shows that names can follow one target in
 * two cameras. Build first sets up the UI and the atlas, then the village, then a second camera in
 * a corner of the screen. Each villager gets an empty head object as a target; two labels follow
 * it, one per camera, and Blows strikes at it.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class OverHeads : Demo
{
    static readonly Vector3 aboveHead = new(0, 2.1f, 0);

    readonly Font font = Font.CreateDynamic("WenQuanYi Micro Hei", 16)!;

    public override string Summary => "names over the villagers, in two pictures at once, and 200 numbers that fly up";

    public override void Build()
    {
        _ = new Client();
        UIRoot.Current.Init();
        Digits.AddAtlas();
        new Village().Build();
        // Fetched before the second camera exists, so it can't be mistaken for that one.
        var eye = Camera.Main!;
        var above = new SceneObject("Above the square").AddComponent<Camera>();
        (above.ViewportRect, above.Depth, above.FieldOfView) = (new Rect(0.66f, 0.6f, 0.32f, 0.37f), 1, 40);
        above.Transform.Position = new Vector3(0, 16, -9);
        above.Transform.LookAt(Vector3.Zero);
        // The array makes AddHead run once per villager. A lazy sequence would create new heads
        // whenever it was read again.
        var heads = Resources.FindAll(typeof(Villager)).Cast<Villager>().Select(AddHead).ToArray();
        foreach (var head in heads)
        {
            AddName(head, eye, 16);
            AddName(head, above, 11);
        }

        eye.SceneObject.AddComponent<HUDTextControl>();
        eye.SceneObject.AddComponent<Blows>().Heads = heads;
    }

    static Transform AddHead(Villager villager)
    {
        var head = new SceneObject(villager.Name).Transform;
        // As a child of the villager the head moves along without any code here.
        head.SetParent(villager.Transform, false);
        head.LocalPosition = aboveHead;
        return head;
    }

    void AddName(Transform head, Camera camera, int size)
    {
        var label = new SceneObject(head.Name, typeof(UiRect)).AddComponent<UILib.Text>();
        // The label lives in the UI and not under the head; following alone connects the two.
        label.Transform.SetParent(UIRoot.Current.GetLayerObject(1)!.Transform, false);
        UIUtil.SetLayerRecursive(label.SceneObject, UIConstants.UILayer);
        (label.Font, label.FontSize, label.Text) = (font, size, head.Name);
        (label.Alignment, label.VerticalOverflow) = (TextAnchor.MiddleCentre, VerticalOverflow.Overflow);
        UIFollowTarget.FollowCulled(label.Transform, head, true);
        // Finds the follower on the label, so it has to come after FollowCulled.
        label.FindComponent<UIFollowTarget>()!.SetCamera(camera);
    }
}
