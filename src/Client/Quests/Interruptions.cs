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

    private double _quietUntil;

    /// <summary>The player has been left alone long enough.</summary>
    public static bool MayCome => ObjectManager.mRole?.Get<Interruptions>() is not { } own || World.Current.Clock.RealTime >= own._quietUntil;

    public override void OnReady() => Role.Changes(ObjPropDefine.PropFightState).Add(this, _ => KeepQuiet(AfterFight));

    /// <summary>Something has come, or has just gone.</summary>
    public static void Note() => ObjectManager.mRole?.Get<Interruptions>().KeepQuiet(Pause);

    private void KeepQuiet(double seconds) => _quietUntil = Math.Max(_quietUntil, World.Current.Clock.RealTime + seconds);
}
