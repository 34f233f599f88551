namespace Kelmo;

/// <summary>A value behind static members that belongs to the client, and so begins anew with each.</summary>
public sealed class ClientValue<T>
{
    readonly int kind = ClientParts.NewKind();
    readonly Func<Cell> make;

    public ClientValue(T start) => make = () => new Cell(start);

    public ClientValue(Func<T> start) => make = () => new Cell(start());

    public T Value
    {
        get => Mine.Value;
        set => Mine.Value = value;
    }

    Cell Mine => ClientParts.At(kind, make);

    sealed class Cell(T value)
    {
        public T Value = value;
    }
}
