namespace Kelmo;

/// <summary>
/// Base of the managers of which each client has one: made on first use, never disposed. Main thread only; a manager that
/// worker threads reach is made before they start.
/// </summary>
public class Singleton<T> where T : class, new()
{
    /// <summary>The instance; made now when there is none.</summary>
    public static T Current => ClientParts.Of<T>();

    /// <summary>For scripts alone, like all that follows.</summary>
    public static T Instance() => Current;

    /// <summary>With flag 0 the instance as it stands, without making one; with any other flag null.</summary>
    public static T? Instance(int flag) => flag == 0 ? ClientParts.Find<T>() : null;

    public static void CreateInstance() => ClientParts.Of<T>();

    /// <summary>Forgets the instance without disposing it; the next access makes a new one.</summary>
    public static void ReleaseInstance() => ClientParts.Set<T>(null);
}
