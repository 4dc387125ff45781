using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Takes the colours from the world while the player's role lies dead.</summary>
public static class DeadEffect
{
    private const string path = "Textures/Effect/dead";

    private static Texture? tex;
    private static RampEffect? effect;
    private static bool s_isOpen;
    private static bool s_isAsked;

    /// <summary>Fetches what it needs.</summary>
    public static void Init()
    {
        if (s_isAsked)
            return;
        s_isAsked = true;
        ResourceManagerEx.LoadRes(path, static loaded =>
        {
            tex = (loaded[0] as Texture).OrNull();
            if (s_isOpen)
                Open();
        }, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    /// <summary>Begins now, or as soon as its colours are there.</summary>
    public static void Open()
    {
        s_isOpen = true;
        Init();
        if (tex == null || World.Current.FindByTag("MainCamera") is not { } camera)
            return;
        if (effect == null)
            effect = camera.GetOrAddComponent<RampEffect>();
        effect.Ramp = tex;
        effect.Enabled = true;
    }

    public static void Closed()
    {
        s_isOpen = false;
        if (effect != null)
            effect.Enabled = false;
    }

    /// <summary>Ends it with the scene, and lets its colours go.</summary>
    public static void Clear()
    {
        Closed();
        effect.OrNull()?.Destroy();
        if (tex != null)
            ResourceManager.UnloadAsset(tex);
        (effect, tex, s_isAsked) = (null, null, false);
    }
}
