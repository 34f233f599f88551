namespace Kelmo.Engine;

/// <summary>The framework's inflaters take a source that ends early for complete; this one makes it an error.</summary>
public sealed class CompleteStream(byte[] bytes, int length) : MemoryStream(bytes, 0, length)
{
    public override int Read(Span<byte> buffer) => Checked(base.Read(buffer));

    public override int Read(byte[] buffer, int offset, int count) => Checked(base.Read(buffer, offset, count));

    static int Checked(int read) => read > 0 ? read : throw new InvalidDataException("The packed data is incomplete.");
}
