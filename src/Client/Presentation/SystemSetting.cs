using Orrin.Framework.Tools;

namespace Orrin.Client.Presentation;

public enum GameQuality
{
    NONE = -1,
    SUPER_LOW = 0,
    LOW = 1,
    MIDDLE = 2,
    HIGH = 3,
}

/// <summary>What the player has chosen, and what follows from the quality of the picture.</summary>
public static partial class SystemSetting
{
    /// <summary>Called with the new quality.</summary>
    public static UserDelegate imageQualityCallback { get; } = new();

    /// <summary>Called when all effects of the picture are switched on or off.</summary>
    public static Action<bool>? imageEffectSwitchCallback { get; set; }

    public static GameQuality ImageQuality => Unbuilt.Here(GameQuality.HIGH);

    public static bool ImageEffectSwitch => Unbuilt.Here(true);

    /// <summary>How many things of the scene may appear in one frame.</summary>
    public static int visibleStaticUnitNumPerFrame => Unbuilt.Here(4);

    public static float tileCullingFactor => Unbuilt.Here(1f);

    public static float dynamicCullingFactor => Unbuilt.Here(1f);

    /// <summary>Sets how the camera follows: 1 free, 2 fixed. Who may not turn it gets the fixed one.</summary>
    public static void ChangeCameraView(int view) => Unbuilt.Here();
}
