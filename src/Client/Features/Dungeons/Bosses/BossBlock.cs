using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The main window before the boss of the world: he and his companions at the left, and who has struck him hardest.</summary>
public sealed class BossBlock() : ModeBlock(MainMode.WorldBoss)
{
    private const int WorldMonsters = 4;
    private const string VisitFlag = "WorldBossVisitFlag";

    private SecretDoor? _wall;

    /// <summary>What the scene says of the ground before him.</summary>
    private enum Visit
    {
        Closed = 0,
        Noticed = 1,
        Actived = 2,
        Borned = 3,
    }

    /// <summary>Until his hour is over; null when it isn't his hour.</summary>
    private static double? SecondsLeft =>
        (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.NextChange((int)ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS,
            UtilTools.GetLocalDataTime()) - UtilTools.GetLocalDataTime())?.TotalSeconds;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("WorldBossMoudle/Boss"), static () => OnClickWorldMonsterBtn(0));
        for (int i = 1; i <= WorldMonsters; i++)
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
        bosses.Gone.Add(this, _ => EndHour());
        bosses.QueryBossBaseInfo.Add(this, ShowBoss);
        bosses.QueryBossRankInfo.Add(this, ShowRanks);
        bosses.QueryEliteStateInfo.Add(this, ShowElites);
        ShowBoss(bosses);
        ShowRanks(bosses);
        ShowElites(bosses);
    }

    private static void Leave() => WorldBosses.Ask(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);

    /// <summary>There is nothing more to wait for, and nothing to lose by leaving.</summary>
    private void EndHour()
    {
        var way = Node.GetComponent<WayOut>()!;
        way.End(this);
        way.Begin(this, leave: Leave);
    }

    protected override void Exit()
    {
        ShowDamage(false);
        _wall?.End();
        _wall = null;
    }

    public void OnClickDemageRankToggle() => ShowDamage(!Need("BossRankPanel").Active);

    /// <summary>Shows or hides who has done how much damage. The list lies where news come up.</summary>
    public void ShowDamage(bool isShown)
    {
        Need("BossRankPanel").Active = isShown;
        foreach (Node news in News)
        {
            if (isShown)
                news.Hide(this);
            else
                news.Unhide(this);
        }
    }

    protected override void OnFrame()
    {
        if (!WorldBosses.BInWorldBossScene() || GameSceneManager.mScene?.QueryPropInt(VisitFlag, out int flag) != true)
            return;
        if ((Visit)flag == Visit.Actived && _wall == null
            && Role?.Get<WorldBosses>().curBossInfo?.tplBoss is { EffectPath.Length: > 0 } boss)
        {
            bool isFirst = Role.Nation == 1;
            _wall = isFirst ? new(boss.EffectPath, boss.jianghuEffectPos, boss.jinghuEffectRot, boss.jianghuEffectScale, boss.mapCollision)
                : new(boss.EffectPath, boss.chaotingEffectPos, boss.chaotingEffectRot, boss.chaotingEffectScale, boss.mapCollision);
            _wall.Shut();
        }
        else if ((Visit)flag == Visit.Borned)
        {
            _wall?.Open();
        }
    }

    private static void OnClickWorldMonsterBtn(int index)
    {
        if (GameConfigManager.GetStrVal($"WorldBossMonsterPostion{index}") is { Length: > 0 } place)
            Walks.PathFinding(UtilTools.ParseVector3(place), fights: true, near: 2);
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
        for (int i = 1; i <= WorldMonsters; i++)
        {
            string name = TextManager.GetNameString(GameConfigManager.GetStrVal($"WorldBossMosnter{i}")) ?? "";
            BindText(Need<Text>($"WorldBossMoudle/Monster{i}/BossName"),
                bosses.monsterState[i - 1] ? name : name + TextManager.GetUIString("WorldBoss_Killed"), translate: false);
        }
    }

    /// <summary>Who has struck him hardest, and the player's own place.</summary>
    internal void ShowRanks(WorldBosses bosses) => ShowRanks(bosses.Ranks, bosses.Own.Rank, bosses.Own.Damage);

    /// <summary>The same for other beasts.</summary>
    /// <param name="rank">The own place; 0 for none.</param>
    /// <param name="own">Whose place that is.</param>
    public void ShowRanks(
        IEnumerable<Messages.MessageDefine.BossRankInfo> ranks, int rank, long damage, string own = "WorldBossPanel_MyrankDesc")
    {
        BindText(Need<Text>("MyTitle"), own);
        Node list = Need("rankContainer");
        foreach (Node old in list.Children)
            old.Destroy();
        foreach (var one in ranks)
        {
            Node row = Need("rankPrefab").Copy(list);
            row.Active = true;
            Write(row, "worldBossRank", $"{one.rank}");
            Write(row, "name", Text.Escape(one.name));
            Write(row, "camp", Camps.GetCampName(one.nation < 0 ? Role?.Nation ?? 0 : one.nation));
            Write(row, "hit", UtilTools.ConvertNumber(one.hitNum));
        }
        BindText(Need<Text>("MyRank"), rank == 0 ? TextManager.GetUIString("NoData") : $"{rank}", translate: false);
        BindText(Need<Text>("MyHit"), UtilTools.ConvertNumber(damage), translate: false);
    }

    private static void Write(Node row, string name, string text) => row.FindBelow(name)!.GetComponent<Text>()!.Content = text;
}
