/*
 * Shows the melee's phase, ranks and health, and turns clicks into walks, a call for help or the
 * ranking of damage. OnSubOpen first draws what Melee already holds and then listens to it, so
 * that each later message redraws its part. SetMeleeBossRank and ShowPhase both end in ShowBoss,
 * because the lord's line depends on health as well as on phase. MeleeOverPanel is a window of its
 * own, which Melee opens when the player's guild is eliminated; its button leaves the battle.
 */
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using static Orrin.Client.MainView.PlayerMainPanel;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The main window in the guilds' melee: the rank of the player's guild, the guards, then the lord and buttons for walks.
/// </summary>
public sealed class MeleeBattlePanel() : BattleBase<Melee>(MainMode.MeleeBattle, EnumLeftFunc.MeleeBattle)
{
    /// <summary>
    /// Set in OnInit. ShowPhase relies on it.
    /// </summary>
    private NodeCopies? _guards;

    protected override string HelpKey => "MeleeBattle_Help";

    protected internal override void OnInit()
    {
        _guards = new(Need("MeleeGuard"));
        BindButton(Need<Button>("MeleeMonsters"), () => BattleFindPath("MeleeMonPos"));
        BindButton(Need<Button>("MeleePlayers"), () => BattleFindPath("MeleePlayerPos"));
        BindButton(Need<Button>("MeleeBoss"), () =>
        {
            // A walk to the lord makes sense only while the lord is alive. Before and after that,
            // the player gets a tip instead.
            if (Melee.BossState == 1)
                BattleFindPath("MeleeBossPos");
            else
                ShowTipText("CampBattle_PathTip3");
        });
        BindButton(Need<Button>("MeleeData"), () => Node.GetComponent<BossBlock>()!.OnClickDemageRankToggle());
        BindButton(Need<Button>("MeleeCallHelp"), static () => WayOut.Ask("CallHelp_GuildCost",
            static () => HelpCalls.OnLogicRequestCallHelp(CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT)));
    }

    protected override void OnSubOpen(CRoleObject role)
    {
        Show(Need("MeleeStage"));
        // Messages may have arrived before the window opened and won't be raised again, so
        // everything is drawn once from the stored values.
        SetMeleeOrgRank(Battle);
        SetMeleeBossRank(Battle);
        ShowPhase();
        Battle.meleeInfoCallBack.Add(this, SetMeleeOrgRank);
        Battle.meleeBossRankCallBack.Add(this, SetMeleeBossRank);
        // The guards lose health without any change of phase, so their message has to redraw the
        // list too.
        Battle.meleeGuardInfoCallBack.Add(this, _ => ShowPhase());
        Battle.StateChanged.Add(this, _ => ShowPhase());
        // The button for help shows only for a role whose position in the guild is 0.
        Observe(role, ObjPropDefine.PropGuildPosition, () => Need("MeleeCallHelp").Active = role.miGuildPosition == 0);
    }

    protected override void OnSubClose()
    {
        // ShowBoss may have left a countdown running on this text.
        CountDown.Stop(Need<Text>("MeleeBoss/Time"));
        Node.GetComponent<BossBlock>()!.ShowRanking(false);
    }

    /// <summary>
    /// Before the server has sent the guild's own values, the rank shows a text for "none" and the
    /// points stay blank.
    /// </summary>
    private void SetMeleeOrgRank(Melee melee)
    {
        string none = TextManager.GetUIString("MeleeBattle_NoRank")!;
        Need<Text>("MeleeRank").Content = melee.meleeSelfInfo is { } own
            ? UtilTools.FormatWith(TextManager.GetUIString("MeleeBattle_GuildRank"), own.guildRank)
            : none;
        Need<Text>("MeleePoints").Content = melee.meleeSelfInfo is { } points
            ? UtilTools.FormatWith(TextManager.GetUIString("AreaBattle_Score"), points.guildPoint)
            : "";
    }

    private void SetMeleeBossRank(Melee melee)
    {
        var lord = melee.meleeBossInfo;
        // Health of 0 hides the bar, whether the lord is dead or hasn't been reported yet.
        Need("MeleeBoss/Life").Active = lord.curHp != 0;
        // Guards against a division by zero. The cast keeps the fraction: 60,000 of 90,000 gives
        // about 0.67, where whole numbers would give 0.
        if (lord.maxHp != 0)
            Need<Slider>("MeleeBoss/Life").Value = (float)lord.curHp / lord.maxHp;
        // The entries have no id, so the own guild is found by its name. If it isn't in the list,
        // its rank and damage show as 0.
        var own = melee.meleeBossRank.Find(static guild => guild.name == Role?.mstrGuildName);
        Node.GetComponent<BossBlock>()!.ShowRanks(melee.meleeBossRank, own?.rank ?? 0, own?.hitNum ?? 0, "WorldBossPanel_OrgrankDesc");
        ShowBoss();
    }

    /// <summary>Shows the guards at first, and later the buttons for walks.</summary>
    private void ShowPhase()
    {
        var phase = Battle.CurMeleeFightState;
        // True for the preparation as well as the guards' phase. Of the guards and the buttons for
        // walks, exactly one group is visible.
        bool isFirst = phase <= MeleeFightState.FirstState;
        // The key ends in the enum's number, so changing those numbers would pick other texts.
        BindText(Need<Text>("MeleeStage/Text"), $"MeleeBattle_Stage{(int)phase}");
        Need("MeleeGuards").Active = isFirst;
        Need("MeleeWays").Active = !isFirst;
        // Stays visible after the lord's death, so that the ranking can still be read.
        Need("MeleeData").Active = Melee.BossState != 0;
        // After the first phase the list is empty, so no guard is shown.
        _guards!.Show<BattleBuilding>(isFirst ? [.. Melee.Guards] : [], (item, row) =>
        {
            var guard = Battle.meleeGuardList.Find(state => state.bossId == row.NpcID);
            // A guard not yet reported counts as unhurt, and one without a maximum as dead. 9,000
            // of 24,000 gives 0.375: the bar shows that fraction, and the text cuts it to 37%.
            float left = guard == null ? 1 : guard.maxHp > 0 ? (float)guard.curHp / guard.maxHp : 0;
            item.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row.Name)!;
            item.Find("Hp")!.GetComponent<Text>()!.Content = $"{(int)(left * 100)}%";
            item.Find("Life")!.GetComponent<Slider>()!.Value = left;
        });
        ShowBoss();
    }

    private void ShowBoss()
    {
        var time = Need<Text>("MeleeBoss/Time");
        Need<Text>("MeleeBoss/Name").Content = TextManager.GetNameString(Melee.Lord?.Name) ?? "";
        // A countdown that is still running would overwrite the text that is set next.
        CountDown.Stop(time);
        // Whole numbers are enough here: 60,000 * 100 / 90,000 gives 66%. While the lord is alive
        // but no health has arrived, the text stays blank.
        time.Content = Melee.BossState switch
        {
            2 => TextManager.GetUIString("CampBattle_AreaWaitDie")!,
            1 when Battle.meleeBossInfo is { maxHp: > 0 } lord => $"{lord.curHp * 100 / lord.maxHp}%",
            _ => "",
        };
        // Counts down only before the lord appears. If that time has passed but the state is still
        // 0, SecondsUntilBoss is 0 and the text stays blank.
        if (Melee.BossState == 0 && Melee.SecondsUntilBoss is > 0 and var left)
            CountDown.Start(time, left, static seconds => UtilTools.FormatWith(TextManager.GetUIString("MeleeBattle_BossTime"),
                UtilTools.TimeFormatWithoutHour(seconds)));
    }
}

/// <summary>The player's guild is out of the battle. Shows its rank and the awards.</summary>
public sealed class MeleeOverPanel : PanelLogic
{
    /// <summary>
    /// Expects whole seconds; Melee has already converted the server's milliseconds.
    /// </summary>
    [OpenWith]
    public void Show(int rank, List<Character.PackDataViewBaseItem> awards, int seconds)
    {
        Need<Text>("Place").Content = UtilTools.FormatWith(TextManager.GetUIString("MeleeBattle_OverStr"), rank);
        Character.AwardCells.Show(Need("Awards"), awards);
        CountDown.Start(Need<Text>("Leave/Text"), seconds,
            static left => UtilTools.FormatWith(TextManager.GetUIString("MeleeOverPanel_Return"), left));
    }

    protected override void OnInit() => BindButton("Leave", () =>
    {
        // Without a role nothing is sent, but the window still closes.
        ObjectManager.mRole?.Get<Melee>().Leave();
        HideSelf();
    });

    protected override void OnClose(bool forceClose) => Character.AwardCells.Recycle(Need("Awards"));

    /// <summary>
    /// Ties Escape to the button, so that it leaves the battle as a click would.
    /// </summary>
    protected override Button? FindEscapeButton() => Need<Button>("Leave");
}
