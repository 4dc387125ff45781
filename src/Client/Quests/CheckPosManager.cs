namespace Orrin.Client.Quests;

/// <summary>Notices when the role comes near a place.</summary>
public static partial class CheckPosManager
{
    public static void Clear() => Unbuilt.Here();
}
