using Kelmo.Lua;

namespace Kelmo;

/// <summary>All HUD texts that are switched on.</summary>
sealed class HudTexts
{
    readonly List<HUDText> all = [];

    public static HudTexts Current => ClientParts.Of<HudTexts>();

    public void Add(HUDText text) => all.Add(text);

    /// <summary>The last one takes the place.</summary>
    public void Remove(HUDText text)
    {
        var place = all.IndexOf(text);
        if (place < 0)
            return;
        all[place] = all[^1];
        all.RemoveAt(all.Count - 1);
    }

    /// <summary>
    /// From the last to the first, so that none is left out when a function adds or removes some: whoever takes a place
    /// further down has had its turn, or gets it there.
    /// </summary>
    public void Tick()
    {
        for (var i = all.Count - 1; i >= 0; i--)
        {
            if (i >= all.Count)
                continue;
            try
            {
                all[i].Tick();
            }
            catch (LuaScriptError error)
            {
                ClientLog.Error("At the end of a HUD text: {0}", error);
            }
        }
    }
}
