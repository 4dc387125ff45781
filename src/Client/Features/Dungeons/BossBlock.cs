/*
 * Switches the main window between the world boss's part and the dungeon's part. OnInit prepares
 * the buttons and the pool for practice bosses, OnReady subscribes to the role's WorldBosses, and
 * Enter opens the part that fits the mode. CloseWorldBossPart, which OnLeave calls, removes the
 * countdown.
 */
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The bosses of the world, and what is left to do in a dungeon.</summary>
public sealed class BossBlock() : ModeBlock(MainMode.Dungeon, MainMode.DailyZone, MainMode.WorldBoss)
{
    private const int WorldMonsters = 4;

    /// <summary>
    /// Needs no role yet: whatever depends on one waits for OnReady.
    /// </summary>
    protected internal override void OnInit()
    {
        InitWorldBossPart();
        InitSecretPanel();
        InitPracticeBoss();
    }

    protected internal override void OnReady(CRoleObject role) => ListenToBosses(role.Get<WorldBosses>());

    protected internal override void OnLeave() => CloseWorldBossPart();

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        // Dungeon and DailyZone share the secret panel, but DailyZone also shows the drops and
        // starts the automatic fight through HangUpManager.
        if (mode == MainMode.WorldBoss)
            OpenWorldBossPart();
        else
            OpenSecretPanel(isTeamScene: false, showDropItem: mode == MainMode.DailyZone);
        if (mode == MainMode.DailyZone)
            HangUpManager.SetHangUp();
    }

    private void OnClickWorldMonsterBtn(int index) => Unbuilt.Here();

    private void OnBossBaseInfoChange(WorldBosses bosses) => Unbuilt.Here();

    private void OpenWorldBossRankPanel(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSelfBossRank(WorldBosses bosses) => Unbuilt.Here();

    private void ShowMiniMapEliteInfo(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSingleEliteinfo(WorldBosses bosses) => Unbuilt.Here();

    /// <summary>The way out of a dungeon and the time that is left.</summary>
    private void BindObjs() => Unbuilt.Here();

    private void ListenToBosses(WorldBosses bosses)
    {
        // Each kind of boss data has its own event, so an answer from the server refreshes just
        // the part that shows it.
        bosses.QueryBossBaseInfo.Add(this, OnBossBaseInfoChange);
        bosses.QueryBossRankInfo.Add(this, OpenWorldBossRankPanel);
        bosses.QueryBossSelfRankInfo.Add(this, ShowSelfBossRank);
        bosses.QueryEliteStateInfo.Add(this, ShowMiniMapEliteInfo);
        bosses.QuerySingleEliteInfo.Add(this, ShowSingleEliteinfo);
    }

    /// <summary>Forgets the bosses of the world when their scene ends.</summary>
    public void CloseWorldBossPart() => TimerManager.Destroy("WorldBossCountDown");

    private void InitWorldBossPart()
    {
        // Index 0 is the boss; 1 to 4 are the monsters, matching the numbers in the node names.
        BindButton(Need<Button>("WorldBossMoudle/Boss"), () => OnClickWorldMonsterBtn(0));
        for (int i = 1; i <= WorldMonsters; i++)
        {
            // A copy for each round, because the handlers would otherwise share the loop's
            // variable and all pass 5, its value after the loop.
            int monster = i;
            BindButton(Need<Button>($"WorldBossMoudle/Monster{i}"), () => OnClickWorldMonsterBtn(monster));
        }
    }

    private void InitSecretPanel() => BindObjs();

    private void InitPracticeBoss() => PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_PracticeBossItem, Need("PracticeBossPrefab"));

    private void OpenWorldBossPart() => Unbuilt.Here();

    public void OpenSecretPanel(bool isTeamScene, bool showDropItem) => Unbuilt.Here();
}
