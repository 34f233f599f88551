/*
 * Asks the engine for the integer ids of shader properties once, when the static fields of the
 * registry are initialised, so that code which sets a value can pass an int instead of a string.
 * The text in quotes has to match the name that the shaders declare; the field names are free to
 * differ from it.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The properties that the client sets on materials.</summary>
public partial class ShaderRegistry
{
    /// <summary>Tint and alpha.</summary>
    internal static readonly int ColorId = Shader.PropertyId("_Color");

    /// <summary>What a screen effect reads.</summary>
    internal static readonly int BlitSourceId = Shader.PropertyId("_Texture");

    internal static readonly int EffectTexId = Shader.PropertyId("_EffectTex");
    internal static readonly int EffectTex2Id = Shader.PropertyId("_EffectTex2");
    internal static readonly int BrightnessId = Shader.PropertyId("_Brightness");
    internal static readonly int GhostFloatId = Shader.PropertyId("_Ghost");
    internal static readonly int FlashColorId = Shader.PropertyId("_FlashColor");
    internal static readonly int FlashFloatId = Shader.PropertyId("_Flash");

    /// <summary>Of scene materials while it rains.</summary>
    internal static readonly int WetTexId = Shader.PropertyId("_WetTex");
    internal static readonly int WetAmountId = Shader.PropertyId("_WetAmount");
    internal static readonly int WetFloatId = Shader.PropertyId("_WetShine");

    internal static readonly int DissolveAmountId = Shader.PropertyId("_DissolveAmount");
    /// <summary>
    /// Renaming this field changes nothing for the shaders, which know the property as
    /// _DissolveEdge.
    /// </summary>
    internal static readonly int DissolveVectorId = Shader.PropertyId("_DissolveEdge");
}
