using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>The selected player or important NPC. The server selects it.</summary>
public static class CustomSelection
{
    private const string FriendEffect = "E3000001";
    private const string EnemyEffect = "E3000002";

    /// <summary>The effect that marks the current selection.</summary>
    private static string s_currentEffect = "";

    private static int s_changeCount;

    public static CGameObject? mSelectObj { get; set; }

    /// <summary>Raised when another object, or none, is selected.</summary>
    public static Listeners<(CGameObject? Selected, CGameObject? Previous)> mSelectChange { get; } = new();

    /// <summary>
    /// Selects an object by its identity. The player's own role is ignored. An unknown object, or one that can't be selected, clears the
    /// selection.
    /// </summary>
    public static void SetSelection(string ident)
    {
        var found = ObjectManager.FindObject(ident);
        if (found != null && found == ObjectManager.mRole)
            return;
        ChanageSelect(found != null && CanBeSelected(found) ? found : null);
    }

    public static void ChanageSelect(CGameObject? selectObj)
    {
        if (selectObj == mSelectObj)
            return;
        var previous = mSelectObj;
        if (previous != null)
            EffectControl.RemoveEffectGo(previous, s_currentEffect, destroy: true);
        (mSelectObj, s_currentEffect) = (selectObj, GetEffectStr(selectObj));
        int change = ++s_changeCount;
        if (selectObj != null)
            EffectControl.PlayEffect(s_currentEffect, selectObj, -1, 1, 0, effect =>
            {
                // The selection may have changed while the effect was loading, even if it is the same object again.
                if (change != s_changeCount)
                    EffectControl.DestroyEffect(effect);
            });
        mSelectChange.Raise((selectObj, previous));
    }

    /// <summary>The effect that marks a friend or an enemy; empty without an object.</summary>
    public static string GetEffectStr(CGameObject? SelectObj) => SelectObj == null ? ""
        : SkillDetermination.CheckIsEnemy(SelectObj) == (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY ? EnemyEffect : FriendEffect;

    public static void Clear() => ChanageSelect(null);

    private static bool CanBeSelected(CGameObject obj) =>
        !obj.Dead && obj.CantBeAttack && (obj is not CNpcObject npc || CNpcObject.bBattleNpc(npc)
            || (CNpcObject.NpcType?)npc.mNpcInfo?.NpcType is CNpcObject.NpcType.Elite or CNpcObject.NpcType.BOSS
                or CNpcObject.NpcType.WorldBOSS or CNpcObject.NpcType.MirrorNpc);
}
