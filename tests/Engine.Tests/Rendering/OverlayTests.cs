/*
 * Checks that an overlay is drawn over the camera's picture in screen pixels and that stencil and
 * clip area limit it. MaskedPanel is added to the rendering's overlays and, when asked to emit,
 * submits two boxes from one mesh: a red mask that writes 1 into the stencil, and a green panel
 * that appears only where that 1 stands and below its clip edge. The test then reads four pixels,
 * each with a different mix of these conditions.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class OverlayTests(EngineThread engine)
{
    [Fact]
    public void Overlays_lie_over_the_cameras_in_pixels_and_obey_stencil_and_clip() => engine.Run(() =>
    {
        var rendering = Runtime.Current.Rendering;
        rendering.ScreenSize = (32, 32);
        Scenery.Camera().BackgroundColour = new Colour(0, 0, 1);
        rendering.Overlays.Add(new MaskedPanel());
        Runtime.Current.Step();

        // A mask 4 to 20 wide, inside it a panel from 0 to 32 that is clipped above 16.
        Assert.Equal(new Colour32(0, 0, 255), Scenery.PixelOf(null, 2, 10));
        Assert.Equal(new Colour32(0, 255, 0), Scenery.PixelOf(null, 10, 10));
        // Inside the mask but above the clip edge the panel is discarded and the red mask shows
        // through. Columns 2 and 24 lie outside the mask, so the camera's blue remains there.
        Assert.Equal(new Colour32(255, 0, 0), Scenery.PixelOf(null, 10, 18));
        Assert.Equal(new Colour32(0, 0, 255), Scenery.PixelOf(null, 24, 10));
    });

    sealed class MaskedPanel : IDrawn
    {
        readonly StreamMesh mesh = new();
        readonly Material material = new(Shader.Read("""
            [shader Test/Panel]
            queue = 3000
            [pass 0]
            write = off
            [shared]
            varying vec2 vPoint;
            varying vec4 vColour;
            [vertex]
            void main()
            {
                vPoint = aPosition.xy;
                vColour = aColour;
                gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
            }
            [fragment]
            void main()
            {
                if (ClipUi(vPoint) == 0) discard;
                oColour = vColour;
            }
            """, "panel"));

        public int Slot => -1;

        public bool HasNewShape => false;

        public bool MovesByItself => false;

        public Bounds Bounds => default;

        public int LayerBits => 1;

        public void Emit(CameraDraw draw, int slot)
        {
            // Without clearing, boxes from earlier frames would pile up and the fixed index ranges
            // below would no longer fit a growing mesh.
            mesh.Clear();
            AddBox(new Rect(4, 0, 16, 32), new Colour32(255, 0, 0));
            AddBox(new Rect(0, 0, 32, 32), new Colour32(0, 255, 0));
            var place = draw.AddObject(Matrix.Identity);
            // Always passes and replaces the stencil value with 1 wherever the mask covers a
            // pixel.
            var mask = new DrawItem
            {
                Geometry = mesh.Part(draw.Device, 0, 6),
                Material = material,
                Object = place,
                Stencil = new StencilState(CompareMode.Always, 1, Pass: StencilOperation.Replace),
            };
            // Uses the second six indices, and draws only where the stencil already equals 1.
            var panel = new DrawItem
            {
                Geometry = mesh.Part(draw.Device, 6, 6),
                Material = material,
                Object = place,
                Stencil = new StencilState(CompareMode.Equal, 1),
                Clip = draw.AddClip(new Vector4(0, 0, 32, 16)),
            };
            // The mask goes in first, with the same sort arguments as the panel, because the panel
            // finds its stencil only if the mask is drawn before it.
            draw.Add(ref mask, 0, 0);
            draw.Add(ref panel, 0, 0);
        }

        public void OnSeen(bool isSeen)
        {
        }

        /// <summary>
        /// Adds the four corners in order around the box, then closes them into a quad of six
        /// indices, which is why Emit takes the parts at 0 and 6.
        /// </summary>
        void AddBox(Rect box, Colour32 colour)
        {
            foreach (var corner in new Vector2[] { new(box.X, box.Y), new(box.X, box.MaxY), new(box.MaxX, box.MaxY),
                new(box.MaxX, box.Y) })
                mesh.Vertices.Add(new StreamVertex { Position = new Vector3(corner, 0), Colour = colour });
            mesh.AddQuad();
        }
    }
}
