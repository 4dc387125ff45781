using Orrin.Client.Combat;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>The health bars at the top of the screen and above heads.</summary>
public sealed partial class PlayerHeadPanel
{
    private BossStatusUI _boss = null!;
    private BossStatusUI _target = null!;

    private const float MaxNewBarDistance = 30;

    private enum BarPlace
    {
        None,
        Boss,
        Target,
        Head,
    }

    /// <summary>Whether a health bar is shown at the top of the screen.</summary>
    public bool HasBar => _boss.IsShown || _target.IsShown;

    /// <summary>Shows an object's health bar, if it should have one.</summary>
    public void ShowHP(CGameObject? cobj)
    {
        if (cobj == null || cobj.Dead || IsFriendly(cobj))
            return;
        switch (BarPlaceOf(cobj))
        {
            case BarPlace.Boss:
                _target.HideMain();
                _boss.UpdateActiveObj(cobj);
                break;
            case BarPlace.Target:
                _boss.HideMain();
                _target.UpdateActiveObj(cobj);
                break;
            case BarPlace.Head:
                Find<PlayerHeadInfoItem>(cobj.mstrIdent)?.SetHPActive(
                    ((CNpcObject)cobj).mNpcInfo!.NpcType != (int)CNpcObject.NpcType.PartnerNPC && !CNpcObject.bCustomNpc(cobj));
                break;
        }
    }

    /// <summary>
    /// As <see cref="ShowHP"/>, for an object that has just appeared. At the top of the screen, its bar doesn't replace another one, and
    /// isn't shown if the object is far away.
    /// </summary>
    public void OfferHP(CGameObject? cobj)
    {
        if (BarPlaceOf(cobj) == BarPlace.Head || (!HasBar && IsNear(cobj)))
            ShowHP(cobj);
    }

    public void HideHP(CGameObject? cobj)
    {
        switch (BarPlaceOf(cobj))
        {
            case BarPlace.Boss: _boss.HideMain(cobj); break;
            case BarPlace.Target: _target.HideMain(cobj); break;
            case BarPlace.Head: Find<PlayerHeadInfoItem>(cobj!.mstrIdent)?.SetHPActive(false); break;
        }
    }

    /// <summary>Enables or disables the bars at the top of the screen.</summary>
    public void SetTargetState(bool flag) => _boss.Node.Active = _target.Node.Active = flag;

    public void HideTarget() => _target.HideMain();

    private static BarPlace BarPlaceOf(CGameObject? cobj) => cobj switch
    {
        CPlayerObject => BarPlace.Target,
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.Elite or (int)CNpcObject.NpcType.BOSS
            or (int)CNpcObject.NpcType.WorldBOSS } => BarPlace.Boss,
        CNpcObject { mNpcInfo: { } row } =>
            row.NpcType == (int)CNpcObject.NpcType.MirrorNpc || CNpcObject.bBattleNpc(cobj) ? BarPlace.Target : BarPlace.Head,
        _ => BarPlace.None,
    };

    private static bool IsNear(CGameObject? cobj) =>
        cobj != null && ObjectManager.mRole is { } role && MathUtils.Distance2DLessEqual(cobj.Position, role.Position, MaxNewBarDistance);

    private static bool IsFriendly(CGameObject cobj) => CNpcObject.CObjAsCNpc(cobj)?.mNpcInfo!.Script switch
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
