using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>
/// Keeps what speaks up by itself from coming one upon the other: news of functions, guides and offers. After each of them, and after a fight, the player
/// is left alone for a while.
/// </summary>
public sealed class Interruptions : RoleFeature
{
    private const double Pause = 12;
    private const double AfterFight = 4;

    private const string Timer = nameof(Interruptions);

    private static readonly Queue<Action> s_later = [];

    private double _quietUntil;

    static Interruptions() => UIManager.Cleared += s_later.Clear;

    /// <summary>The player fights, watches or reads something: nobody should come between.</summary>
    /// <param name="beside">A window that doesn't count.</param>
    public static bool IsBusy(PanelLogic? beside = null) => UIManager.IsPlayerFighting || UIManager.IsWorldCoveredBeside(beside);

    /// <summary>Shows a window that the player hasn't asked for once he is free, also in the next scene. One comes after the other.</summary>
    public static void WhenFree(Action show)
    {
        s_later.Enqueue(show);
        TimerManager.AddTimerRepeat(Timer, 0.5, static _ =>
        {
            if (s_later.Count == 0)
                TimerManager.Destroy(Timer);
            else if (!IsBusy() && ObjectManager.mRole != null)
                s_later.Dequeue()();
        });
    }

    /// <summary>The player has been left alone long enough.</summary>
    public static bool MayCome => ObjectManager.mRole?.Get<Interruptions>() is not { } own || World.Current.Clock.RealTime >= own._quietUntil;

    public override void OnReady() => Role.Changes(ObjPropDefine.PropFightState).Add(this, _ => KeepQuiet(AfterFight));

    /// <summary>Something has come, or has just gone.</summary>
    public static void Note() => ObjectManager.mRole?.Get<Interruptions>().KeepQuiet(Pause);

    private void KeepQuiet(double seconds) => _quietUntil = Math.Max(_quietUntil, World.Current.Clock.RealTime + seconds);
}
