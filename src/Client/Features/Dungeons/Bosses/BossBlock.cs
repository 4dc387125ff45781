using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The main window in the world boss's scene: the boss and its elites at the left, and the damage ranking.</summary>
public sealed class BossBlock() : ModeBlock(MainMode.WorldBoss)
{
    private const int EliteCount = 4;
    private const string StateProperty = "WorldBossVisitFlag";

    private SecretDoor? _barrier;

    /// <summary>The state of the boss's arena, a property of the scene.</summary>
    private enum Visit
    {
        Closed = 0,
        Noticed = 1,

        /// <summary>A barrier keeps the players away from the boss.</summary>
        Actived = 2,

        /// <summary>The barrier is open.</summary>
        Borned = 3,
    }

    /// <summary>Seconds until the event ends or, while it isn't running, until it begins. Null if it has no times.</summary>
    private static double? SecondsLeft =>
        (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.NextChange((int)ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS,
            UtilTools.GetLocalDataTime()) - UtilTools.GetLocalDataTime())?.TotalSeconds;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("WorldBossMoudle/Boss"), static () => OnClickWorldMonsterBtn(0));
        for (int i = 1; i <= EliteCount; i++)
        {
            int monster = i;
            BindButton(Need<Button>($"WorldBossMoudle/Monster{i}"), () => OnClickWorldMonsterBtn(monster));
        }
    }

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        var bosses = role.Get<WorldBosses>();
        Hide(Need("TaskTab"), Need("GroupTab"));
        Show(Need("WorldBossTab"), Need("SecretDataBtn"));
        Node.GetComponent<PlayerMainPanel>()!.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.WorldBoss]();
        BindButton(Need<Button>("SecretDataBtn"), OnClickDemageRankToggle);
        Node.GetComponent<WayOut>()!.Begin(this, SecondsLeft, Leave, "Exit_WorldBossScene");
        bosses.EventEnded.Add(this, _ => OnEventEnded());
        bosses.QueryBossBaseInfo.Add(this, ShowBoss);
        bosses.QueryBossRankInfo.Add(this, ShowRanks);
        bosses.QueryEliteStateInfo.Add(this, ShowElites);
        ShowBoss(bosses);
        ShowRanks(bosses);
        ShowElites(bosses);
    }

    private static void Leave() => WorldBosses.SendRequest(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);

    /// <summary>Removes the countdown, and lets the player leave without a confirmation.</summary>
    private void OnEventEnded()
    {
        var exit = Node.GetComponent<WayOut>()!;
        exit.End(this);
        exit.Begin(this, leave: Leave);
    }

    protected override void Exit()
    {
        ShowRanking(false);
        _barrier?.End();
        _barrier = null;
    }

    public void OnClickDemageRankToggle() => ShowRanking(!Need("BossRankPanel").Active);

    /// <summary>Shows or hides the damage ranking. While it is shown, the notices in the same place are hidden.</summary>
    public void ShowRanking(bool isShown)
    {
        Need("BossRankPanel").Active = isShown;
        foreach (Node news in Notices)
        {
            if (isShown)
                news.Hide(this);
            else
                news.Unhide(this);
        }
    }

    protected override void OnFrame()
    {
        if (!WorldBosses.BInWorldBossScene() || GameSceneManager.mScene?.QueryPropInt(StateProperty, out int flag) != true)
            return;
        if ((Visit)flag == Visit.Actived && _barrier == null
            && Role?.Get<WorldBosses>().curBossInfo?.tplBoss is { EffectPath.Length: > 0 } boss)
        {
            bool isFirst = Role.Nation == 1;
            _barrier = isFirst ? new(boss.EffectPath, boss.jianghuEffectPos, boss.jinghuEffectRot, boss.jianghuEffectScale,
                boss.mapCollision)
                : new(boss.EffectPath, boss.chaotingEffectPos, boss.chaotingEffectRot, boss.chaotingEffectScale, boss.mapCollision);
            _barrier.Shut();
        }
        else if ((Visit)flag == Visit.Borned)
        {
            _barrier?.Open();
        }
    }

    private static void OnClickWorldMonsterBtn(int index)
    {
        if (GameConfigManager.GetStrVal($"WorldBossMonsterPostion{index}") is { Length: > 0 } position)
            Walks.PathFinding(UtilTools.ParseVector3(position), fights: true, stopDistance: 2);
    }

    private void ShowBoss(WorldBosses bosses)
    {
        if (bosses.curBossInfo?.tplBoss is not { } boss)
            return;
        Need<UISprite>("WorldBossMoudle/Boss/Icon").spriteName = boss.IconPath;
        BindText(Need<Text>("WorldBossMoudle/Boss/BossName"), TextManager.GetNameString(boss.Name), translate: false);
        BindText(Need<Text>("WorldBossMoudle/Boss/countDown"),
            UtilTools.FormatWith(TextManager.GetUIString("WorldBoss_Level"), boss.LimitLevel), translate: false);
    }

    private void ShowElites(WorldBosses bosses)
    {
        for (int i = 1; i <= EliteCount; i++)
        {
            string name = TextManager.GetNameString(GameConfigManager.GetStrVal($"WorldBossMosnter{i}")) ?? "";
            BindText(Need<Text>($"WorldBossMoudle/Monster{i}/BossName"),
                bosses.monsterState[i - 1] ? name : name + TextManager.GetUIString("WorldBoss_Killed"), translate: false);
        }
    }

    internal void ShowRanks(WorldBosses bosses) => ShowRanks(bosses.Ranks, bosses.Own.Rank, bosses.Own.Damage);

    /// <summary>Shows a damage ranking, and the rank of the player or of the guild.</summary>
    /// <param name="rank">The player's or the guild's rank; 0 for none.</param>
    /// <param name="label">The key of the text that says whose rank it is.</param>
    public void ShowRanks(
        IEnumerable<Messages.MessageDefine.BossRankInfo> ranks, int rank, long damage, string label = "WorldBossPanel_MyrankDesc")
    {
        BindText(Need<Text>("MyTitle"), label);
        Node list = Need("rankContainer");
        foreach (Node old in list.Children)
            old.Destroy();
        foreach (var entry in ranks)
        {
            Node row = Need("rankPrefab").Copy(list);
            row.Active = true;
            SetText(row, "worldBossRank", $"{entry.rank}");
            SetText(row, "name", Text.Escape(entry.name));
            SetText(row, "camp", Camps.GetCampName(entry.nation < 0 ? Role?.Nation ?? 0 : entry.nation));
            SetText(row, "hit", UtilTools.ConvertNumber(entry.hitNum));
        }
        BindText(Need<Text>("MyRank"), rank == 0 ? TextManager.GetUIString("NoData") : $"{rank}", translate: false);
        BindText(Need<Text>("MyHit"), UtilTools.ConvertNumber(damage), translate: false);
    }

    private static void SetText(Node row, string name, string text) => row.FindBelow(name)!.GetComponent<Text>()!.Content = text;
}
