using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement.AutoPlay;

/// <summary>
/// The state machine of auto combat: find an enemy, choose a skill, walk until it reaches, cast it. Without enemies, the role returns to
/// the point around which it fights. Each state sets the next one and its delay.
/// </summary>
public sealed class HangUpMachine
{
    private const int MaxUpdatesWithoutRole = 5;
    /// <summary>Nearer than this to the point around which it fights, the role doesn't walk back.</summary>
    private const float HomeDistance = 3;

    /// <summary>The search radius once the goal of the fight has been reached, unless the role searches the whole scene.</summary>
    private const float DoneSearchDistance = 7;

    /// <summary>The role doesn't walk to the battle's front if it is nearer than this.</summary>
    private const float FrontDistance = 6;

    /// <summary>The pause after a skill that has none of its own.</summary>
    private const float DefaultSkillPauseSeconds = 0.8f;

    private HangUPType _curState;
    private double _machineWaitTimer;
    private double _addUpTimer;
    private bool _bUpdate;
    private int _nullCount;

    /// <summary>Auto combat sleeps at least until this time.</summary>
    private double _inputUntil;

    public enum HangUPType
    {
        NULL = 0,
        SLEEP = 1,
        FINDING_OBJECT = 3,
        SKILL = 5,
        FIGHTING = 6,
        IDLE = 7,
        MOVE = 8,
    }

    /// <summary>The current target, and where to look for others.</summary>
    public sealed class HangUpTargetUnit
    {
        /// <summary>The last result of <see cref="HangUpFinding.FindTarget"/>.</summary>
        public int flag = -1;
        public CGameObject? target;
        public string skillID = "";

        /// <summary>The centre of the search.</summary>
        public Vector3 position = Config.Vector3NULL;

        /// <summary>The point to which the role returns.</summary>
        /// <remarks>In a dungeon with stages, it moves on from one to the next.</remarks>
        public Vector3 hangupPoint
        {
            get => SecretPassControl.GetSecretCurrentPosition() ?? field;
            set;
        }

        = Config.Vector3NULL;

        public bool Null => flag < 0 || target == null;
    }

    public HangUpTargetUnit target { get; } = new();

    private static CRoleObject? Role => ObjectManager.mRole;

    private static HangUpSkillSetting Setting => HangUpManager.setting;

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Starts around the role's position, once its current skill has ended.</summary>
    public void StartState()
    {
        if (Role is not { } role)
            return;
        (_inputUntil, _nullCount, target.target) = (0, 0, null);
        UpdateHangupPoint(role.Position);
        SetCurState(HangUPType.FINDING_OBJECT, role.RemainingSkillSeconds);
        (_addUpTimer, _bUpdate) = (0, true);
        role.ChangeFindRoadState(1);
    }

    /// <summary>Once a frame.</summary>
    public void OnUpdate()
    {
        if (!_bUpdate)
            return;
        _addUpTimer += World.Current.Clock.FrameTime;
        if (_addUpTimer >= _machineWaitTimer)
            SetState(_curState);
    }

    /// <summary>Pauses auto combat for a moment, because the player steers or attacks.</summary>
    public void SleepState()
    {
        _inputUntil = Now + Setting.Sleep_Timer;
        if (_curState == HangUPType.SLEEP)
            return;
        target.target = null;
        SetCurState(HangUPType.SLEEP, 0);
        Role?.ChangeFindRoadState(0);
    }

    public void EndState()
    {
        (_curState, _bUpdate, target.target) = (HangUPType.NULL, false, null);
        Role?.StopMove();
        Role?.ChangeFindRoadState(0);
    }

    /// <summary>Moves the point around which the role fights.</summary>
    public void UpdateHangupPoint(Vector3 point) => target.hangupPoint = target.position = point;

    private void SetCurState(HangUPType type, double delay) => (_curState, _machineWaitTimer) = (type, delay);

    private void SetState(HangUPType type)
    {
        _addUpTimer = 0;
        if (Role is not { } role)
        {
            CountMissingRole();
            return;
        }

        _nullCount = 0;
        bool isDone = type switch
        {
            HangUPType.SLEEP => Sleep(role),
            HangUPType.FINDING_OBJECT => Find(role),
            HangUPType.SKILL => ChooseSkill(role),
            HangUPType.FIGHTING => Fight(role),
            HangUPType.MOVE => Move(role),
            _ => false,
        };
        if (!isDone)
            SetCurState(target.Null ? HangUPType.FINDING_OBJECT : HangUPType.MOVE, Setting.Idle_Timer);
    }

    private void CountMissingRole()
    {
        _machineWaitTimer = 1;
        if (++_nullCount <= MaxUpdatesWithoutRole)
            return;
        LogSystem.LogWarning("HangUpMachine---ObjectManager.mRole == null count over Five!!!");
        HangUpManager.CloseHangup();
    }

    private bool Sleep(CRoleObject role)
    {
        double left = Math.Max(_inputUntil - Now, role.RemainingSkillSeconds);
        if (left > 0 || role.mDynamicUnit?.moving != false)
        {
            SetCurState(HangUPType.SLEEP, left > 0 ? left : Setting.Sleep_Timer);
            return true;
        }

        SetCurState(HangUPType.FINDING_OBJECT, 0);
        role.ChangeFindRoadState(1);
        return true;
    }

    private bool Find(CRoleObject role)
    {
        bool searchesScene = HangUpManager.SearchesWholeScene, isDone = HangUpManager.IsDone;
        float distance = isDone ? DoneSearchDistance : HangUpManager.SearchDistance;
        float maxDistance = searchesScene ? float.MaxValue : distance;
        if (searchesScene || isDone)
            UpdateHangupPoint(role.Position);
        bool attacksPlayers = !role.GetCarrier();
        if (attacksPlayers)
            Search(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, distance);
        if (target.Null)
            Search(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, maxDistance);
        if (target.Null && searchesScene && attacksPlayers)
            Search(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, maxDistance);
        if (target.Null && role.Battle?.Front is { } front && MathUtils.Distance2D(role.Position, front) > FrontDistance)
            UpdateHangupPoint(front);
        if (target.Null && isDone)
            HangUpManager.CloseHangup();
        else if (target.Null)
            SetCurState(HangUPType.MOVE, Setting.Sleep_Timer);
        else
            SetCurState(HangUPType.SKILL, 0);
        return true;

        void Search(CGameObject.OBJECT_TYPES_ENUM type, float distance) =>
            target.flag = HangUpManager.Finding!.FindTarget(distance, type, target);
    }

    private bool ChooseSkill(CRoleObject role)
    {
        if (!role.CanAttack || !role.CanUseSkill)
            return false;
        if (target.Null)
            return DropTarget();

        float distance = MathUtils.Distance2D(role.Position, target.target!.Position) - WallDepth(target.target, role);
        var skills = HangUpManager.Skill!;
        target.skillID = role.miSilent == 1
            ? skills.GetSimpleNor_Skill(distance, target.flag == 1 && Setting.SprintDis > 0)
            : skills.GetSkill(distance);
        bool reaches = target.skillID != "" && IsInReach(role, target.target, skills.SkillAttackDistance(target.skillID));
        SetCurState(reaches ? HangUPType.FIGHTING : HangUPType.MOVE, 0);
        return true;
    }

    /// <summary>Whether obstacles let the role hit the enemy.</summary>
    private static bool IsInReach(CRoleObject role, CGameObject enemy, float reach)
    {
        if (GameScene.mapPath?.IsInsideWall(role.Position) == true)
            return false;
        var nearest = role.mDynamicUnit!.TryMove(enemy.Position, out _, out _, doneAvoid: true, isAttacked: false);
        return MathUtils.Distance2D(nearest, enemy.Position) <= reach + WallDepth(enemy, role);
    }

    /// <summary>
    /// How far a building's walls are from its centre: attacks need to reach only the walls. 0 for a role with a ram, whose attack must
    /// reach the centre.
    /// </summary>
    private static float WallDepth(CGameObject enemy, CRoleObject role) => role.GetCarrier() ? 0 : enemy.mDynamicUnit?.WallRadius ?? 0;

    private bool Fight(CRoleObject role)
    {
        if (SkillControl.GetbPublicCD() is > 0 and var rest)
        {
            SetCurState(HangUPType.FIGHTING, rest);
            return true;
        }

        if (!role.CanAttack || !role.CanUseSkill)
            return false;
        if (!SkillControl.HangUpCastSkill(target.skillID, target.target))
            return DropTarget();
        float wait = HangUpManager.Skill![target.skillID];
        SetCurState(HangUPType.FINDING_OBJECT, wait > 0 ? wait : DefaultSkillPauseSeconds);
        return true;
    }

    private bool DropTarget()
    {
        target.target = null;
        SetCurState(HangUPType.FINDING_OBJECT, 0);
        return true;
    }

    private bool Move(CRoleObject role)
    {
        if (role is { Dead: true } or { mCantMove: 1 } or { RoleJoyControl: false })
            return false;
        if (target.Null)
            target.position = target.hangupPoint;
        if (target.Null && MathUtils.Distance2D(role.Position, target.hangupPoint) < HomeDistance)
        {
            SetCurState(HangUPType.SLEEP, 0);
            return true;
        }

        var dest = target.Null ? target.hangupPoint : target.target!.Position;
        float stopDistance = target.Null ? 0 : role.GetCarrier() ? BattleBase.BuildingDistance : WallDepth(target.target!, role);
        role.mRoleControl.OrNull()?.AutoFindPath(dest, null, false, stopDistance);
        SetCurState(HangUPType.FINDING_OBJECT, Setting.Finding_Timer);
        return true;
    }
}
