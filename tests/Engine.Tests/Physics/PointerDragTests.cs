/*
 * Feeds raw pointer and button events into the input and steps frames to see which collider's
 * script hears of a drag. The press picks the receiver, and later movement does not change it.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class PointerDragTests : PhysicsWorld
{
    [Fact]
    public void Only_the_collider_that_was_pressed_hears_of_the_drag_until_the_release()
    {
        Runtime.Current.Rendering.ScreenSize = (100, 100);
        var camera = Scenery.Camera();
        var near = Box(Vector3.Zero).SceneObject.AddComponent<Dragged>();
        var far = Box(new Vector3(0, 0, 3)).SceneObject.AddComponent<Dragged>();
        Pointer(50, 50, isDown: true);
        Step(2);
        Pointer(5, 5);
        Step();
        // Two held frames over the box and one with the pointer moved off it make three. The box
        // behind hears nothing.
        Assert.Equal((3, 0), (near.Count, far.Count));
        Runtime.Current.Input.Add(new InputEvent(InputKind.Button) { Code = 0 });
        Step();
        Pointer(5, 5, isDown: true);
        Step(2);
        // This press began beside both boxes, so holding it adds nothing.
        Assert.Equal((3, 0), (near.Count, far.Count));
        var ray = camera.ScreenToRay(new Vector3(50, 50, 0));
        // The near box's front lies half a metre before the origin.
        Assert.Equal(9.5f, Runtime.Current.Canvases.NearestCollider!(ray, BlockingObjects.Solid), 0.35f);
    }

    static void Pointer(float x, float y, bool isDown = false)
    {
        Runtime.Current.Input.Add(new InputEvent(InputKind.Pointer) { Position = new Vector2(x, y) });
        if (isDown)
            Runtime.Current.Input.Add(new InputEvent(InputKind.Button) { Code = 0, IsDown = true });
    }

    internal sealed class Dragged : ScriptComponent
    {
        public int Count { get; private set; }

        protected internal override void OnPointerDrag() => Count++;
    }
}
