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
/// What a role that plays by itself does next: it looks for an enemy, goes to him, chooses a skill and casts it; when nobody is left it
/// goes home. Each step says which one follows, and after how long.
/// </summary>
public sealed class HangUpMachine
{
    private const int MostMisses = 5;
    /// <summary>So near the place where it began, the role is at home.</summary>
    private const float Near = 3;

    /// <summary>Whoever is so near when all is done wants a fight.</summary>
    private const float Around = 7;

    /// <summary>So near a building there is nothing left to walk to.</summary>
    private const float NearWalls = 6;

    /// <summary>The pause after a skill that says nothing of its own.</summary>
    private const float AfterSkill = 0.8f;

    private HangUPType _curState;
    private double _machineWaitTimer;
    private double _addUpTimer;
    private bool _bUpdate;
    private int _nullCount;

    /// <summary>Until then the player's hand counts as on the joystick.</summary>
    private double _handsOff;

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

    /// <summary>Whom the role fights, and where it looks for others.</summary>
    public sealed class HangUpTargetUnit
    {
        /// <summary>-1 for nobody, 0 for the same as before, 1 for a new one.</summary>
        public int flag = -1;
        public CGameObject? target;
        public string skillID = "";

        /// <summary>The middle of the search.</summary>
        public Vector3 position = Config.Vector3NULL;

        /// <summary>Where the role comes back to.</summary>
        /// <remarks>Where a dungeon has stages, it leads on from one to the next.</remarks>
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

    /// <summary>Begins around the place where the role stands, once it has ended its skill.</summary>
    public void StartState()
    {
        if (Role is not { } role)
            return;
        (_handsOff, _nullCount, target.target) = (0, 0, null);
        UpdateHangupPoint(role.Position);
        SetCurState(HangUPType.FINDING_OBJECT, role.RestOfSkillTime);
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

    /// <summary>Rests while the player steers, and a moment longer, so that it never pulls against his hand.</summary>
    public void SleepState()
    {
        _handsOff = Now + Setting.Sleep_Timer;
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

    /// <summary>Gives the role another place to fight around.</summary>
    public void UpdateHangupPoint(Vector3 point) => target.hangupPoint = target.position = point;

    private void SetCurState(HangUPType type, double delay) => (_curState, _machineWaitTimer) = (type, delay);

    private void SetState(HangUPType type)
    {
        _addUpTimer = 0;
        if (Role is not { } role)
        {
            Miss();
            return;
        }

        _nullCount = 0;
        bool isDone = type switch
        {
            HangUPType.SLEEP => Sleep(role),
            HangUPType.FINDING_OBJECT => Find(role),
            HangUPType.SKILL => Choose(role),
            HangUPType.FIGHTING => Fight(role),
            HangUPType.MOVE => Move(role),
            _ => false,
        };
        if (!isDone)
            SetCurState(target.Null ? HangUPType.FINDING_OBJECT : HangUPType.MOVE, Setting.Idle_Timer);
    }

    private void Miss()
    {
        _machineWaitTimer = 1;
        if (++_nullCount <= MostMisses)
            return;
        LogSystem.LogWarning("HangUpMachine---ObjectManager.mRole == null count over Five!!!");
        HangUpManager.CloseHangup();
    }

    private bool Sleep(CRoleObject role)
    {
        double left = Math.Max(_handsOff - Now, role.RestOfSkillTime);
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
        bool roams = HangUpManager.RoamsFreely, isDone = HangUpManager.IsDone;
        float near = isDone ? Around : HangUpManager.SearchDistance, far = roams ? float.MaxValue : near;
        if (roams || isDone)
            UpdateHangupPoint(role.Position);
        bool strikesPeople = !role.GetCarrier();
        if (strikesPeople)
            Look(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, near);
        if (target.Null)
            Look(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, far);
        if (target.Null && roams && strikesPeople)
            Look(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, far);
        if (target.Null && role.Battle?.Front is { } front && MathUtils.Distance2D(role.Position, front) > NearWalls)
            UpdateHangupPoint(front);
        if (target.Null && isDone)
            HangUpManager.CloseHangup();
        else if (target.Null)
            SetCurState(HangUPType.MOVE, Setting.Sleep_Timer);
        else
            SetCurState(HangUPType.SKILL, 0);
        return true;

        void Look(CGameObject.OBJECT_TYPES_ENUM type, float distance) =>
            target.flag = HangUpManager.Finding!.FindTarget(distance, type, target);
    }

    private bool Choose(CRoleObject role)
    {
        if (!role.CanAttack || !role.CanUseSkill)
            return false;
        if (target.Null)
            return GiveUp();

        float distance = MathUtils.Distance2D(role.Position, target.target!.Position) - WallsOf(target.target, role);
        var skills = HangUpManager.Skill!;
        target.skillID = role.miSilent == 1
            ? skills.GetSimpleNor_Skill(distance, target.flag == 1 && Setting.SprintDis > 0)
            : skills.GetSkill(distance);
        bool reaches = target.skillID != "" && Reaches(role, target.target, skills.SkillAttackDistance(target.skillID));
        SetCurState(reaches ? HangUPType.FIGHTING : HangUPType.MOVE, 0);
        return true;
    }

    /// <summary>Nothing that stands between them keeps the role away. Nobody strikes out of a wall.</summary>
    private static bool Reaches(CRoleObject role, CGameObject enemy, float reach)
    {
        if (GameScene.mapPath?.IsCaught(role.Position) == true)
            return false;
        var nearest = role.mDynamicUnit!.TryMove(enemy.Position, out _, out _, doneAvoid: true, isAttacked: false);
        return MathUtils.Distance2D(nearest, enemy.Position) <= reach + WallsOf(enemy, role);
    }

    /// <summary>Blows reach a building from before its walls. What a ram reaches is counted from the middle.</summary>
    private static float WallsOf(CGameObject enemy, CRoleObject role) => role.GetCarrier() ? 0 : enemy.mDynamicUnit?.Walls ?? 0;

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
            return GiveUp();
        float wait = HangUpManager.Skill![target.skillID];
        SetCurState(HangUPType.FINDING_OBJECT, wait > 0 ? wait : AfterSkill);
        return true;
    }

    private bool GiveUp()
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
        if (target.Null && MathUtils.Distance2D(role.Position, target.hangupPoint) < Near)
        {
            SetCurState(HangUPType.SLEEP, 0);
            return true;
        }

        var dest = target.Null ? target.hangupPoint : target.target!.Position;
        float before = target.Null ? 0 : role.GetCarrier() ? BattleBase.BeforeWalls : WallsOf(target.target!, role);
        role.mRoleControl.OrNull()?.AutoFindPath(dest, null, false, before);
        SetCurState(HangUPType.FINDING_OBJECT, Setting.Finding_Timer);
        return true;
    }
}
