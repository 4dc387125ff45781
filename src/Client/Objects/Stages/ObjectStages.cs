/*
 * Plays three timed scenes that show how objects react to changes of their properties. Each Script
 * pairs times with steps. Gather, at time 0, creates the characters with the SampleServer helpers
 * and fills the fields that the later steps use, so it has to run first.
 */
using System.Numerics;
using Orrin.Client.Movement.Stages;
using Orrin.Framework.Values;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Objects.Stages;

/// <summary>A cart waits with its crew and a prisoner. The role climbs on, rides along, and gets off again.</summary>
public sealed class EscortStage : RoleStage
{
    /// <summary>
    /// Shared by the cart, its riders and the role, so that they stay together.
    /// </summary>
    private const float Speed = 1.6f;

    private static readonly Vector3 s_start = new(116, 0, 85.5f);
    private static readonly Vector3 s_end = new(130, 0, 81.5f);

    private CGameObject[] _party = [];

    protected override Vector3 StartPosition => new(115, 0, 81);

    protected override float Yaw => -15;

    /// <summary>
    /// The way from s_start to s_end is about 14.6 long and takes about 9.1 at this speed. Having
    /// left at 7, the cart arrives at about 16.1, just before Alight at 17. Keep that order when
    /// changing the speed or the positions.
    /// </summary>
    protected override (float, Action)[] Script => [(0, Gather), (5, Board), (7, Depart), (17, Alight)];

    private static CGameObject Role => ObjectManager.mRole!;

    private void Gather()
    {
        // The role starts without a cart; Board links it later.
        Set(Role, ObjPropDefine.PropLinkNpc, ObjectID.zero);
        var cart = AddNpc(ObjPropDefine.ScriptEscortNpc, "escort_cart", s_start,
            (ObjPropDefine.PropTruePrisoner, 1), (ObjPropDefine.PropPrisJob, 2), (ObjPropDefine.PropPrisSex, 1));
        // The heading points along the route: s_end lies 14 further in x and 4 back in z, and
        // atan2(14, -4) is about 1.85 radians.
        SetPosition(cart, s_start, heading: 1.85f);
        _party = [cart,
            Rider("11", CGameObject.EscortWork.ESCORT_WORK_MAIN, seat: 1), Rider("22", CGameObject.EscortWork.ESCORT_WORK_HELPER, seat: 2)];

        // The cart must exist already, since each rider is linked to its id. Seats 1 and 2 are
        // taken here, and the role gets 3.
        CGameObject Rider(string model, CGameObject.EscortWork work, int seat) =>
            AddPlayer(model, s_start,
                (ObjPropDefine.PropLinkNpc, IdOf(cart)), (ObjPropDefine.EscortWork, (int)work), (ObjPropDefine.SeatOrder, seat));
    }

    private void Board()
    {
        Set(Role, ObjPropDefine.EscortWork, (int)CGameObject.EscortWork.ESCORT_WORK_HELPER);
        Set(Role, ObjPropDefine.SeatOrder, 3);
        // Linked last, so that work and seat are already set when the link takes effect.
        Set(Role, ObjPropDefine.PropLinkNpc, IdOf(_party[0]));
    }

    private void Depart()
    {
        foreach (var member in _party)
            Move(member, s_end, Speed);
        // The role isn't in _party, so it is moved separately through its unit, which must exist
        // by now.
        Role.mDynamicUnit!.Move(s_end, Speed, bPlayMove: true, bRot: true);
    }

    private void Alight()
    {
        // Puts the role beside the cart, at (128, 0, 79.5), before the link is cleared.
        SetPosition(Role, s_end - new Vector3(2, 0, 2));
        Set(Role, ObjPropDefine.PropLinkNpc, ObjectID.zero);
    }
}

/// <summary>Effects on objects: a buff, glowing equipment, a quest's mark, an enemy's warning area, an award and a death.</summary>
public sealed class ObjectEffectsStage : RoleStage
{
    private CGameObject _boar = null!;

    protected override Vector3 StartPosition => new(120.5f, 0, 82.5f);

    protected override float Yaw => 0;

    protected override (float, Action)[] Script =>
        [(0, Gather), (6, () => Set(_boar, ObjPropDefine.PropDead, 1)), (9, () => Remove(_boar))];

    private void Gather()
    {
        CGameObject[] row =
        [
            AddPlayer("12", StartPosition, (ObjPropDefine.PropBuffDisplayID, "buff_mist")),
            AddPlayer("31", StartPosition, (ObjPropDefine.PropSoulCloth, "soul_cloth_1"), (ObjPropDefine.PropSoulWeapon, "soul_weapon_1")),
            AddPlayer("21", StartPosition, (ObjPropDefine.PropDead, 1)),
            AddNpc(ObjPropDefine.ScriptPatrolNpc, "npc_scholar", StartPosition),
            AddNpc("EliteNpc", "bandit_chief", StartPosition),
            _boar = AddNpc("MonsterNpc", "beast_boar", StartPosition, (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropInccReward, 1.5f)),
        ];
        // Spreads the six characters evenly: x offsets run from -5.5 to 5.5 in steps of 2.2. They
        // stand 3 ahead, turned back towards the start position.
        for (int i = 0; i < row.Length; i++)
            SetPosition(row[i], StartPosition + new Vector3(i * 2.2f - 5.5f, 0, 3), heading: MathF.PI);
        // Index 3 is the scholar, so this depends on the order of the row.
        row[3].SetTaskGuideEffect();
    }
}

/// <summary>Two players with a blessing of the guild war, a fishing NPC, and a player who changes skin.</summary>
public sealed class BlessingsStage : RoleStage
{
    private CGameObject _changing = null!;

    protected override Vector3 StartPosition => new(120.5f, 0, 82.5f);

    protected override float Yaw => 0;

    /// <summary>
    /// The player is added with 0, so setting 1 at time 5 is a real change.
    /// </summary>
    protected override (float, Action)[] Script => [(0, Gather), (5, () => Set(_changing, ObjPropDefine.PropChangeSkin, 1))];

    private void Gather()
    {
        CGameObject[] row =
        [
            AddPlayer("12", StartPosition, (ObjPropDefine.PropGVGSkillEffect, 1)),
            AddPlayer("31", StartPosition, (ObjPropDefine.PropGVGSkillEffect, 2)),
            AddNpc(ObjPropDefine.ScriptBattleNpc, "npc_fisher", StartPosition, (ObjPropDefine.PropResource, "21"),
                (ObjPropDefine.WorkState, 6)),
            _changing = AddPlayer("21", StartPosition, (ObjPropDefine.PropChangeSkin, 0)),
        ];
        // Four characters at x offsets -4, -1.4, 1.2 and 3.8, roughly centred on the start
        // position.
        for (int i = 0; i < row.Length; i++)
            SetPosition(row[i], StartPosition + new Vector3(i * 2.6f - 4, 0, 3), heading: MathF.PI);
    }
}
