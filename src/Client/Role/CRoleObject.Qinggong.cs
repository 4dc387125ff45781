using System.Numerics;
using Orrin.Client.Movement.Keys;
using Orrin.Framework.Tools;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    public const string QinggongTimer = "QinggongTimer";

    /// <summary>What keeps the role on the ground.</summary>
    public enum QinggongLockType
    {
        FightStateLock = 0,
        HangUpLock = 1,
        EscortLock = 2,
        Max = 3,
    }

    /// <summary>The scene allows leaps.</summary>
    public bool canUseQinggong = true;

    /// <summary>A show moves the role through the air.</summary>
    public bool isQinggongShowtime;

    /// <summary>The role runs along a wall.</summary>
    public bool isWallUp;

    public readonly UserDelegate startQinggongCallback = new();
    public readonly UserDelegate endQinggongCallback = new();

    public int LastQinggongEnergy => lastQinggongEnergy;
    public int MaxQinggongEnergy => maxQinggongEnergy;

    public bool Sprint => Unbuilt.Here(false);

    /// <summary>The button of leaps was used; false when it had no effect now.</summary>
    public bool CastQinggong(BtnEventType btnEvent) => Unbuilt.Here(false);

    /// <summary>The next leap of a show.</summary>
    public bool CastQinggong(bool startSprint) => Unbuilt.Here(false);

    /// <summary>Holds the role in the air.</summary>
    public bool ForceStopQinggong() => Unbuilt.Here(false);

    public void ForceChangeMoveDir(Vector3 dir) => Unbuilt.Here();

    public void LockQinggong(QinggongLockType type, bool real) => Unbuilt.Here();

    public void UnLockQinggong() => Unbuilt.Here();
}
