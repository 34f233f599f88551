namespace Kelmo;

/// <summary>
/// Cookies for scripts. Making the manager empties their global table Cookies, so they ask for it first, then load. A
/// directory that is not given is the one that <see cref="GetCookiePath"/> answers.
/// </summary>
public class CookieManager : Singleton<CookieManager>
{
    /// <summary>Scripts that ask again get the manager whose cookies they have loaded.</summary>
    static readonly ClientValue<CookieManager?> first = new(default(CookieManager?));

    readonly CookieStore store = new(ScriptHost.Current!.State);

    /// <summary>The running machine; no other one can be set.</summary>
    public static nint luaState
    {
        get => ScriptHost.Current?.State.Handle ?? 0;
        set
        {
            if (value != luaState)
                throw new ArgumentException("This is not the scripts' own machine.");
        }
    }

    public static new CookieManager Instance() => GetInstance();

    public static CookieManager GetInstance() => first.Value ??= Current;

    public string GetCookiePath() => store.DefaultPath;

    /// <summary>Always true: where there is no file, an empty table stands in for it.</summary>
    public bool LoadCookie(string name, string? directory)
    {
        store.LoadOrCreate(name, directory);
        return true;
    }

    /// <summary>Saves the table that a path of keys such as "bag.weapons" leads to; the common one without a path.</summary>
    public void SaveCookie(string name, string? keyPath, string? directory)
    {
        store.Save(name, keyPath, directory);
        MemoryPolicy.CollectGarbage();
    }

    /// <summary>Saves each table to a file named after its key.</summary>
    public void SaveAllCookies(string? directory)
    {
        store.SaveAll(directory);
        MemoryPolicy.CollectGarbage();
    }
}
