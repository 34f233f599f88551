namespace Kelmo.Tests;

/// <summary>A client that loads its cookies, counts on and saves them, again and again until the process is killed.</summary>
static class CookieRun
{
    public static void Run(string folder)
    {
        ClientPaths.PersistentRoot = folder;
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.RunScript("""
            manager = CookieManagerSpace.CookieManager.Instance()
            manager:LoadCookie('run', '')
            while true do
              local count = (Cookies.run[1] or 0) + 1
              for i = 1, 2000 do Cookies.run[i] = count end
              manager:SaveCookie('run', 'run', '')
            end
            """);
    }
}
