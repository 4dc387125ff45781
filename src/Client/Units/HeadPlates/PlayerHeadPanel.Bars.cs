using Orrin.Client.Combat;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>
/// Whose health shows where: a boss has a bar of its own, the player's target another one, ordinary people a small one over their heads.
/// </summary>
public sealed partial class PlayerHeadPanel
{
    private BossStatusUI _boss = null!;
    private BossStatusUI _target = null!;

    private const float Sight = 30;

    private enum Place
    {
        None,
        Boss,
        Target,
        Head,
    }

    /// <summary>Somebody's health shows at the top of the screen.</summary>
    public bool HasBar => _boss.IsSeen || _target.IsSeen;

    /// <summary>Shows an object's health where it belongs. Own flags and friendly towers show none.</summary>
    public void ShowHP(CGameObject? cobj)
    {
        if (cobj == null || cobj.Dead || IsOurs(cobj))
            return;
        switch (PlaceOf(cobj))
        {
            case Place.Boss:
                _target.HideMain();
                _boss.UpdateActiveObj(cobj);
                break;
            case Place.Target:
                _boss.HideMain();
                _target.UpdateActiveObj(cobj);
                break;
            case Place.Head:
                Find<PlayerHeadInfoItem>(cobj.mstrIdent)?.SetHPActive(
                    ((CNpcObject)cobj).mNpcInfo!.NpcType != (int)CNpcObject.NpcType.PartnerNPC && !CNpcObject.bCustomNpc(cobj));
                break;
        }
    }

    /// <summary>The same for somebody who has just come: he takes no bar away from another, and has none while he is far away.</summary>
    public void OfferHP(CGameObject? cobj)
    {
        if (PlaceOf(cobj) == Place.Head || (!HasBar && IsNear(cobj)))
            ShowHP(cobj);
    }

    public void HideHP(CGameObject? cobj)
    {
        switch (PlaceOf(cobj))
        {
            case Place.Boss: _boss.HideMain(cobj); break;
            case Place.Target: _target.HideMain(cobj); break;
            case Place.Head: Find<PlayerHeadInfoItem>(cobj!.mstrIdent)?.SetHPActive(false); break;
        }
    }

    /// <summary>Lets the bars at the top of the screen show at all.</summary>
    public void SetTargetState(bool flag) => _boss.Node.Active = _target.Node.Active = flag;

    public void HideTarget() => _target.HideMain();

    private static Place PlaceOf(CGameObject? cobj) => cobj switch
    {
        CPlayerObject => Place.Target,
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.Elite or (int)CNpcObject.NpcType.BOSS
            or (int)CNpcObject.NpcType.WorldBOSS } => Place.Boss,
        CNpcObject { mNpcInfo: { } row } =>
            row.NpcType == (int)CNpcObject.NpcType.MirrorNpc || CNpcObject.bBattleNpc(cobj) ? Place.Target : Place.Head,
        _ => Place.None,
    };

    private static bool IsNear(CGameObject? cobj) =>
        cobj != null && ObjectManager.mRole is { } role && MathUtils.Distance2DLessEqual(cobj.Position, role.Position, Sight);

    private static bool IsOurs(CGameObject cobj) => CNpcObject.CObjAsCNpc(cobj)?.mNpcInfo!.Script switch
    {
        ObjPropDefine.ScriptGuildFlagNpc => cobj.mstrGuildName == ObjectManager.mRole?.mstrGuildName,
        ObjPropDefine.ScriptFroTower or ObjPropDefine.ScriptMonsterNpc =>
            SkillDetermination.CheckIsEnemy(cobj) == (int)MessageDefine.CampRela.NATION_BATTLE_FRIEND,
        _ => false,
    };

    private void InitBars()
    {
        _boss = Need("BossStatusUI").AddComponent<BossStatusUI>();
        _target = Need("TargetStatusUI").AddComponent<BossStatusUI>();
        HideBars();
    }

    private void HideBars()
    {
        _boss.HideMain();
        _target.HideMain();
    }
}
