using Orrin.Client.MainView;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The bosses of the world.</summary>
public sealed class BossBlock() : ModeBlock(MainMode.WorldBoss)
{
    private const int WorldMonsters = 4;

    protected internal override void OnInit()
    {
        InitBossRank();
        InitWorldBossPart();
        InitPracticeBoss();
    }

    protected internal override void OnReady(CRoleObject role) => ListenToBosses(role.Get<WorldBosses>());

    protected internal override void OnLeave() => CloseWorldBossPart();

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        OpenWorldBossPart();
    }

    public void OnClickDemageRankToggle() => Unbuilt.Here();

    private void InitBossRank() => Unbuilt.Here();

    private void OnClickWorldMonsterBtn(int index) => Unbuilt.Here();

    private void OnBossBaseInfoChange(WorldBosses bosses) => Unbuilt.Here();

    private void OpenWorldBossRankPanel(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSelfBossRank(WorldBosses bosses) => Unbuilt.Here();

    private void ShowMiniMapEliteInfo(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSingleEliteinfo(WorldBosses bosses) => Unbuilt.Here();

    private void ListenToBosses(WorldBosses bosses)
    {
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
        BindButton(Need<Button>("WorldBossMoudle/Boss"), () => OnClickWorldMonsterBtn(0));
        for (int i = 1; i <= WorldMonsters; i++)
        {
            int monster = i;
            BindButton(Need<Button>($"WorldBossMoudle/Monster{i}"), () => OnClickWorldMonsterBtn(monster));
        }
    }

    private void InitPracticeBoss() => PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_PracticeBossItem, Need("PracticeBossPrefab"));

    private void OpenWorldBossPart() => Unbuilt.Here();
}
