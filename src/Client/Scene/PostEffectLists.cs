using Orrin.Client.Presentation;

namespace Orrin.Client.Scene;

/// <summary>
/// The post effects by their class names: all of them, the basic ones, which don't depend on the quality, and those of each quality.
/// </summary>
internal sealed record PostEffectLists(IReadOnlyList<string> All, IReadOnlyList<string> Basic, params IReadOnlyList<string>[] ByQuality)
{
    private static readonly PostEffectLists s_builtIn = new(
        ["Fog", "AdvanceTonemapping", "AdvanceBloom", "AdvanceDepthOfField", "TopGradualColor", "Vignetting",
            "SunShafts", "AtmosphericScattering"],
        ["Fog", "AtmosphericScattering", "AdvanceBloom"],
        ["Fog"], ["Fog", "TopGradualColor"], ["Fog", "TopGradualColor"], ["Fog", "AdvanceBloom", "SunShafts"]);

    /// <summary>The lists from the game's constants, or the built-in ones when these are empty.</summary>
    public static PostEffectLists Current => GameConfigManager.postEffectsForAll.Count == 0 ? s_builtIn : new(
        GameConfigManager.postEffectsForAll, GameConfigManager.postEffectsForDefaultOn,
        GameConfigManager.postEffectsForSuperLow, GameConfigManager.postEffectsForLow,
        GameConfigManager.postEffectsForMiddle, GameConfigManager.postEffectsForHigh);

    public IReadOnlyList<string> AllowedAt(GameQuality quality) => ByQuality[(uint)quality < ByQuality.Length ? (int)quality : 0];
}
