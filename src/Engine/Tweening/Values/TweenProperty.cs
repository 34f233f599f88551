namespace Kelmo.Engine;

/// <summary>
/// How a kind of value is read and written. One object serves all tweens of that kind, so starting one allocates nothing.
/// </summary>
internal abstract class TweenProperty<T>
{
    public abstract T Get(object? source);

    public abstract void Set(object? sink, T value);
}

/// <summary>A property of an object, which is source and sink.</summary>
internal sealed class ObjectProperty<TOwner, T>(Func<TOwner, T> get, Action<TOwner, T> set) : TweenProperty<T>
    where TOwner : class
{
    public override T Get(object? source) => get((TOwner)source!);

    public override void Set(object? sink, T value) => set((TOwner)sink!, value);
}

/// <summary>A value behind a getter and a setter; <typeparamref name="T"/> is what tweens compute with.</summary>
internal sealed class DelegateProperty<TValue, T>(Func<TValue, T> read, Func<T, TValue> write) : TweenProperty<T>
{
    public override T Get(object? source) => read(((Getter<TValue>)source!)());

    public override void Set(object? sink, T value) => ((Setter<TValue>)sink!)(write(value));
}
