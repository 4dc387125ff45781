using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Units;
using Orrin.Framework.Tools;

namespace Orrin.Client.Movement.Leaps;

/// <summary>Decides how high a body is: on the ground, in a leap or while it strikes down from the air.</summary>
public sealed class YMoveControl
{
    /// <summary>Told the stages of a leap; the first argument is a <see cref="QinggongCallbackType"/>.</summary>
    public UserDelegate qinggongCallback { get; } = new();

    public QinggongStage curQinggongStage { get; private set; }

    public YMoveStage moveStage { get; private set; }

    /// <summary>Gravity of the leap or fall that is on.</summary>
    public float GravityAcce => Unbuilt.Here(0f);

    /// <summary>The speed with which the leap began.</summary>
    public float OriRate => Unbuilt.Here(0f);

    public QinggongYMoveUpType YMoveUpType => Unbuilt.Here(QinggongYMoveUpType.None);

    public void Init(DynamicUnit unit, bool isRole, string job) => Unbuilt.Here();

    public void Release() => Unbuilt.Here();

    /// <summary>Stands on the ground, with all leaps before it.</summary>
    public void ResetData() => Unbuilt.Here();

    /// <summary>Begins the chain of leaps anew.</summary>
    /// <param name="isSpec">The chain that follows a sprint.</param>
    public void ResetActionQue(bool isSpec) => Unbuilt.Here();

    /// <summary>Holds the body at its height, or lets it go on.</summary>
    public void StopMineFixedUpdate(bool real) => Unbuilt.Here();

    /// <summary>The place of the body at its new height. In every fixed step.</summary>
    public Vector3 MineFixedUpdate(Vector3 position) => Unbuilt.Here(position);

    /// <summary>False when that can't follow what is on.</summary>
    public bool SetYMoveStage(YMoveStage stage) => Unbuilt.Here(false);

    public bool CheckQingGonging() => moveStage == YMoveStage.Qinggong;

    public bool CheckQinggongWallUp() => CheckQingGonging() && curQinggongStage == QinggongStage.WallUp;

    public bool CheckQinggongSprint() => CheckQingGonging() && curQinggongStage == QinggongStage.Sprint;

    /// <summary>The chain that follows a sprint is on.</summary>
    public bool CheckInSpecQinggong() => Unbuilt.Here(false);

    public bool CanAttackDown() => Unbuilt.Here(false);

    public bool CanJumpWall() => Unbuilt.Here(false);

    public QinggongInfo? GetQinggongInfo(QinggongStage stage) => Unbuilt.Here<QinggongInfo?>(null);

    /// <summary>Begins the next leap of the chain. Null when there is none, or the strength that is left doesn't suffice.</summary>
    public QinggongInfo? Action(int remainderStrengthValue, CGameObject obj) => Unbuilt.Here<QinggongInfo?>(null);

    /// <summary>Begins a leap from the ground or out of a fall.</summary>
    public QinggongInfo? Action(QinggongStage nextState) => Unbuilt.Here<QinggongInfo?>(null);

    public QinggongInfo? ForceToState(QinggongStage state, CGameObject obj) => Unbuilt.Here<QinggongInfo?>(null);

    public bool GotoNextQinggongState(QinggongStage nextState) => Unbuilt.Here(false);

    /// <summary>Shows a stage of another player's leap.</summary>
    public void SyncQinggong(QinggongStage state, float jumpHeight, CGameObject obj) => Unbuilt.Here();

    /// <summary>Plays the animation of the stage that is on.</summary>
    public void SyncAnim() => Unbuilt.Here();

    public void SetEffectState(QinggongEffectType type) => Unbuilt.Here();
}
