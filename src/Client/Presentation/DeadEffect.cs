using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Drains the picture of its colours while the player's role is dead.</summary>
public static class DeadEffect
{
    private const string RampPath = "Textures/Effect/dead";

    private static Texture? s_ramp;
    private static RampEffect? s_effect;
    private static bool s_isOpen;
    private static bool s_isRequested;

    /// <summary>Loads the colour ramp.</summary>
    public static void Init()
    {
        if (s_isRequested)
            return;
        s_isRequested = true;
        ResourceManagerEx.LoadRes(RampPath, static loaded =>
        {
            s_ramp = (loaded[0] as Texture).OrNull();
            if (s_isOpen)
                Open();
        }, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    /// <summary>Starts now, or as soon as the colour ramp is loaded.</summary>
    public static void Open()
    {
        s_isOpen = true;
        Init();
        if (s_ramp == null || World.Current.FindByTag("MainCamera") is not { } camera)
            return;
        if (s_effect == null)
            s_effect = camera.GetOrAddComponent<RampEffect>();
        s_effect.Ramp = s_ramp;
        s_effect.Enabled = true;
    }

    public static void Closed()
    {
        s_isOpen = false;
        if (s_effect != null)
            s_effect.Enabled = false;
    }

    /// <summary>Ends the effect, and unloads the colour ramp.</summary>
    public static void Clear()
    {
        Closed();
        s_effect.OrNull()?.Destroy();
        if (s_ramp != null)
            ResourceManager.UnloadAsset(s_ramp);
        (s_effect, s_ramp, s_isRequested) = (null, null, false);
    }
}
