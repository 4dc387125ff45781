namespace Orrin.Client.Presentation;

public static partial class SystemSetting
{
    /// <summary>How many bundles are fetched at once.</summary>
    public static int multiThreadNum => Unbuilt.Here(4);

    /// <summary>Nobody has chosen a quality on this device yet.</summary>
    public static bool First => Unbuilt.Here(false);

    /// <summary>The player wants to be told when the game is slow.</summary>
    public static bool CheckFps => Unbuilt.Here(true);

    /// <summary>When the best quality was chosen last, in seconds since the start.</summary>
    public static double selectHQTimePoint { get; set; }

    /// <summary>Reads what the player has saved.</summary>
    public static void Init() => Unbuilt.Here();

    /// <summary>Tells everybody the present quality.</summary>
    public static void UpdateQuality() => Unbuilt.Here();
}
