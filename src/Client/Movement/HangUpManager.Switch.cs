namespace Orrin.Client.Movement;

public static partial class HangUpManager
{
    /// <summary>Told when playing by itself begins or ends: a kind of lock on leaps, and whether it holds.</summary>
    public static Action<int, bool>? hangupCallback;

    /// <summary>A new role is there.</summary>
    public static void Init() => Unbuilt.Here();

    /// <summary>The role fights by itself.</summary>
    public static bool Hangup => Unbuilt.Here(false);

    public static void SetHangUp() => Unbuilt.HereForPress();

    /// <summary>Fights around another place from now on.</summary>
    public static void UpdateHangupPoint(System.Numerics.Vector3 point) => Unbuilt.Here();

    /// <summary>Leaves the player to play again.</summary>
    public static void CloseHangup(params object?[] args) => Unbuilt.Here();
}
