/*
 * Represents the players other than the one who plays here, adding clicks, leaping, death sounds
 * and the blocking of enemies to the common object. on_add_object prepares the unit and then calls
 * MeetRole if the role already exists; MeetRole is separate so that it can also run for a role
 * that comes later. Changes of camp and nation decide whom the player blocks, and changes of
 * PropJumpSec go through the handler table to the leap.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Team;
using Orrin.Client.Role;

namespace Orrin.Client.Objects;

/// <summary>Another player.</summary>
public class CPlayerObject : CGameObject
{
    /// <summary>
    /// Shared by all players; the lambda is static and takes the object as its argument.
    /// </summary>
    private static readonly PropertyHandlers<CPlayerObject> s_handlers =
        new((ObjPropDefine.PropJumpSec, static (it, name) => it.OnPropQinggongChange(name)));

    private static readonly string[] s_dieMenSounds = ["die", "die1", "die2", "die3"];
    private static readonly string[] s_dieWomenSounds = ["womendie", "womendie1", "womendie2", "womendie3"];

    public static CPlayerObject? CObjAsCPlayer(CGameObject? cobj) => cobj as CPlayerObject;

    public static bool IsEscortLeaderForRole(CGameObject? obj) => obj is CPlayerObject player && player.IsEscortLeader();

    public static bool IsEscortMemberForRole(CGameObject? obj) => obj is CPlayerObject player && player.IsEscortMumber();

    /// <summary>A random sound for a role's death, by its model; empty for an unknown one.</summary>
    public static string GetDieStr(string strRes)
    {
        var roles = TemplateManager.GetTemplateData<RoleInfoData>();
        // Sex 0 stands for a table that isn't loaded or a model without a row, and leads to the
        // empty text below.
        int sex = roles != null && roles.HasTemplate(strRes) ? roles.GetTemplate(strRes)!.Sex : 0;
        return sex switch
        {
            1 => Random.Shared.GetItems(s_dieMenSounds, 1)[0],
            2 => Random.Shared.GetItems(s_dieWomenSounds, 1)[0],
            _ => "",
        };
    }

    public override void on_add_object()
    {
        base.on_add_object();
        if (mDynamicUnit is not { } unit)
            return;
        // The unit couldn't leap yet when the properties were first read.
        OnPropQinggongChange("");

        // Doesn't block others until its nation, camp or life changes.
        unit.isCollider = false;
        unit.dontComputeCollision = true;
        unit.moveListener = MoveState;
        unit.isPlayer = true;
        if (ObjectManager.mRole is { } role)
            MeetRole(role);
    }

    internal override void MeetRole(CRoleObject role)
    {
        // Membership is looked up by name, so Name must be set before this runs. The flag is a
        // snapshot and doesn't follow later changes of the team.
        if (mDynamicUnit is { } unit)
            unit.isTeammate = role.Get<Teams>().teamMemberRecordData.HasKey(Name);
    }

    public override void MoveState(bool flag)
    {
        base.MoveState(flag);
        // During a skill its animation must not give way to running or standing, so only the base
        // class learns of the movement.
        if (IsPlaySkill)
            return;
        ShowCarriersMove();
        AnimatorStateChange((int)idleT, (int)runT);
    }

    public override void AddBoxCollider() => SetClickable(true);

    public override void InitYMoveControl()
    {
        base.InitYMoveControl();
        var unit = mDynamicUnit!;
        // Players can both leap and swim, whereas NPCs never leap and only partners swim.
        unit.canQinggong = unit.canSwim = true;
        unit.InitYMoveControl(((RoleJob)job).ToString(), isRole: false);
    }

    protected override void RegistPropsChange()
    {
        base.RegistPropsChange();
        s_handlers.CallAll(this);
    }

    protected override void OnPropChangeCallBack(string propName)
    {
        base.OnPropChangeCallBack(propName);
        s_handlers.Call(this, propName);
    }

    protected override void OnPropCampChange(string propName)
    {
        base.OnPropCampChange(propName);
        // Replaces the non-blocking state that on_add_object sets.
        BlockEnemies(CampManager.SceneAttackType.SCENE_ATTACK_CAMP);
    }

    protected override void OnPropNationChange(string propName)
    {
        base.OnPropNationChange(propName);
        BlockEnemies(CampManager.SceneAttackType.SCENE_ATTACK_NATION);
    }

    /// <summary>
    /// Ignores the name, which lets on_add_object call it with an empty one. An absent property
    /// counts as 0.
    /// </summary>
    private void OnPropQinggongChange(string propName) => CastQinggong(IntOf(ObjPropDefine.PropJumpSec, 0));
}
