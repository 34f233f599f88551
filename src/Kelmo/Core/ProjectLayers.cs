using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The game's layers and sorting layers. Asking here, not the engine, makes sure that the tables are filled.
/// </summary>
internal static class ProjectLayers
{
    static readonly string[] Names =
    [
        "Default", "LayerUI0", "LayerUI1", "LayerUI2", "LayerUI3", "LayerUI4", "LayerUI5", "LayerUI6", "LayerUI7",
        "LayerUI8", "LayerUI9", "LayerGround", "LayerWater", "LayerMainRole", "LayerOtherRole", "LayerMonster",
        "LayerNpc", "LayerOtherEntity", "LayerModelView", "LayerEffect", "LayerEntityEffect", "LayerEntityEffectFixed",
        "LayerDistortionMask", "LayerCull1", "LayerCull2", "LayerScript1", "LayerScript2", "LayerScript3",
        "LayerWeather",
    ];

    static ProjectLayers() => Fill();

    /// <summary>Again after the engine was reset: numbers once asked for stay true.</summary>
    internal static void Fill()
    {
        for (var layer = 0; layer < Names.Length; layer++)
            Layers.SetName(layer, Names[layer]);
        SortingLayers.SetNames("UI0", "UI1", "UI2", "UI3", "UI4", "UI5", "UI6", "UI7", "UI8", "UI9");
    }

    /// <summary>The number of the layer named like the field that asks; -1 when there is none.</summary>
    public static int Number([CallerMemberName] string name = "") => Layers.Number(name);
}
