using Orrin.Client.MainView.Battles;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// What battles put in the place of quests and buttons, and how the window gets rid of it.
public partial class PlayerMainPanel
{
    public const string meleeBossTimerKey = nameof(meleeBossTimerKey);
    public const string meleeGuardTimerKey = nameof(meleeGuardTimerKey);
    public const string meleeEliminateTimerKey = nameof(meleeEliminateTimerKey);

    /// <summary>The window of the battle that is on, once it is loaded.</summary>
    public BattleBase? baseBattlePart;

    /// <summary>The same for a battle between servers.</summary>
    public BattleBase? campBattlePart;

    private void ShowBattlePart(bool shown)
    {
        if (baseBattlePart != null && GameSceneManager.IsBattleScene())
            baseBattlePart.Node.Active = shown;
    }

    private void UpdateBattleMap()
    {
        var part = GameSceneManager.GetSceneMode() switch
        {
            SceneMode.PlunderBattle or SceneMode.Border or SceneMode.AreaBattle or SceneMode.AsuraBattle or SceneMode.MeleeBattle => baseBattlePart,
            SceneMode.CrossBattle => campBattlePart,
            _ => null,
        };
        part.OrNull()?.mBigmapController?.UpdateRoleSpritePos();
    }

    /// <summary>The role has come to a place where vehicles (1) or bombs (0) can be had, or has left it.</summary>
    public void OnVehicleGather(int type, bool isNear) => Unbuilt.Here();

    private void CloseBattleParts()
    {
        if (baseBattlePart != null)
            Run(CloseMeleeBattle, CloseBorderBattle, () => baseBattlePart.Close());
        if (campBattlePart != null)
            campBattlePart.Close();
        (baseBattlePart, campBattlePart) = (null, null);
        PoolManagerUtils.ClearPools(PoolManagerUtils.PoolKey.Prefab_CampBattleLeft);
    }

    private void CloseMeleeBattle()
    {
        UtilTools.CorrectionTime.Remove(MeleeCorrectTime);
        PoolManagerUtils.ClearPools(PoolManagerUtils.PoolKey.Prefab_MeleeMonItem);
        foreach (string timer in (string[])[meleeBossTimerKey, meleeGuardTimerKey, meleeEliminateTimerKey])
            TimerManager.Destroy(timer);
        if (GameSceneManager.mScene is not Framework.Objects.GameScene { gameSceneListener: var scene })
            return;
        scene.UnRegistPropChange("ChaosFightBossState", InitMeleeLeftFlag);
        scene.UnRegistPropChange("ChaosFightState", OnFightStateCallBack);
        scene.UnRegistPropChange("ChaosGuardState", OnFightStateCallBack);
    }

    private void CloseAsuraBattle() => Unbuilt.Here();
}
