using System.Collections;

namespace Kelmo.Engine;

/// <summary>Asks for the number of children at every step, and for a child only when somebody wants it.</summary>
internal sealed class ChildWalk(Transform parent) : IEnumerator
{
    int index = -1;

    public object Current => parent.GetChild(index);

    public bool MoveNext() => ++index < parent.ChildCount;

    public void Reset() => index = -1;
}
