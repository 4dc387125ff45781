namespace Orrin.Client.Movement;

public static partial class HangUpManager
{
    /// <summary>Told when playing by itself begins or ends: a kind of lock on leaps, and whether it holds.</summary>
    public static Action<int, bool>? hangupCallback;

    /// <summary>A new role is there.</summary>
    public static void Init() => Unbuilt.Here();

    public static void SetHangUp() => Unbuilt.Here();
}
