namespace Kelmo.Engine;

/// <summary>Four copies behind the graphic, one towards each corner.</summary>
public class Outline : Shadow
{
    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsActive())
            return;
        var (x, y) = (EffectDistance.X, EffectDistance.Y);
        AddCopies(stream, [new(x, y), new(x, -y), new(-x, y), new(-x, -y)]);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
