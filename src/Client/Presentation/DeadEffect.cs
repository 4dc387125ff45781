using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Takes the colours from the world while the player's role lies dead.</summary>
public static class DeadEffect
{
    private const string Path = "Textures/Effect/dead";

    private static Texture? s_tex;
    private static RampEffect? s_effect;
    private static bool s_isOpen;
    private static bool s_isAsked;

    /// <summary>Fetches what it needs.</summary>
    public static void Init()
    {
        if (s_isAsked)
            return;
        s_isAsked = true;
        ResourceManagerEx.LoadRes(Path, static loaded =>
        {
            s_tex = (loaded[0] as Texture).OrNull();
            if (s_isOpen)
                Open();
        }, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    /// <summary>Begins now, or as soon as its colours are there.</summary>
    public static void Open()
    {
        s_isOpen = true;
        Init();
        if (s_tex == null || World.Current.FindByTag("MainCamera") is not { } camera)
            return;
        if (s_effect == null)
            s_effect = camera.GetOrAddComponent<RampEffect>();
        s_effect.Ramp = s_tex;
        s_effect.Enabled = true;
    }

    public static void Closed()
    {
        s_isOpen = false;
        if (s_effect != null)
            s_effect.Enabled = false;
    }

    /// <summary>Ends it with the scene, and lets its colours go.</summary>
    public static void Clear()
    {
        Closed();
        s_effect.OrNull()?.Destroy();
        if (s_tex != null)
            ResourceManager.UnloadAsset(s_tex);
        (s_effect, s_tex, s_isAsked) = (null, null, false);
    }
}
