/*
 * Fills the main window while the player is in a night city. Enter subscribes to the loot records,
 * the quests, the guild's flags and some role properties, draws what is already known and then
 * asks the server for the flags. Flag news and changes of guild or position all lead to
 * ShowNightCityFlagInfo, which redraws the flag rows, the award box and the bonus, and ends with
 * SetRoleState for the button that asks for a flag. Exit hides the flag button and empties the
 * rows.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using EnumLeftFunc = Orrin.Client.MainView.PlayerMainPanel.EnumLeftFunc;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The main window in a night city: today's loot, the guild's two flags and the award boxes that they bring.</summary>
public sealed class NightCityBlock() : ModeBlock(MainMode.NightCity)
{
    private NodeCopies? _flags;

    private static GuildFlags? Flags => Role?.Get<GuildFlags>();

    /// <summary>
    /// Position 0 counts as master only together with membership. Without a role the answer is
    /// false.
    /// </summary>
    private static bool IsMaster => Role?.IsJionGuild() == true && Role.miGuildPosition == 0;

    protected internal override void OnInit()
    {
        _flags = new(Need("NightCityMoudle/BaseItem"), Need("NightCityMoudle/Scroll View/Content"));
        BindButton(Need<Button>("DropFlagBtn"), static () => UIManager.CreatePanel<NightCitySelectPanel>());
        BindButton(Need<Button>("NightCityMoudle/Box/Icon1"), OpenBox);
    }

    /// <summary>
    /// Handlers are added before the request at the end, so that its answer finds them. The loot is
    /// drawn at once from the records already held, since no change may come for a while.
    /// </summary>
    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        var window = Node.GetComponent<PlayerMainPanel>()!;
        Show(window.leftTabs[(int)EnumLeftFunc.NightCity].m_TabBtn!.Node);
        window.leftTabFunc[(int)EnumLeftFunc.NightCity]();
        // Comes after the tab's own function, so that an unfinished quest in a night city has the
        // last word on what the window shows.
        if (HasHuntQuest(role))
            window.ChooseQuests();
        PlayerMainPanel.Get<ActivityButtons>()?.OnHideTopBtnClick(false);
        PlayerMainPanel.Get<RideButtons>()?.SetAttackFlagState(true);
        // Cleared on entry, so that an earlier visit's value doesn't carry over into this one.
        PlayerMainPanel.Get<GuildWarTips>()!.flagAttackTip = false;

        var hunt = role.Get<SecretScenes>();
        hunt.dcDropRecordData.Changed.Add(this, _ => ShowNightCityDropInfo());
        hunt.dropLimitRecordData.Changed.Add(this, _ => ShowNightCityMonsterDropInfo(true));
        ShowNightCityDropInfo();
        // Entering with the limit already reached only shows the numbers. The offer to go
        // elsewhere is left to a change of the record during the stay.
        ShowNightCityMonsterDropInfo(false);

        // A quest that can be handed in shows the quest list, so that the player sees where to go.
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, change =>
        {
            if (change is { Mode: RecordMode.UPDATE, Item.taskStage: TaskStages.TASK_STAGE_SUBMIT })
                window.ChooseQuests();
        });

        role.Get<GuildFlags>().ncGuildFlagCallBack.Add(this, _ => ShowNightCityFlagInfo());
        // Name and position decide membership and mastership, on which the rows, the box and the
        // buttons depend, so both redraw everything. The mark for having asked the master touches
        // one button, so SetRoleState is enough for it.
        Observe(role, ObjPropDefine.PropGuildName, ShowNightCityFlagInfo);
        Observe(role, ObjPropDefine.PropGuildPosition, ShowNightCityFlagInfo);
        Observe(role, ObjPropDefine.IsTipGuildMaster, SetRoleState);
        GuildFlags.QueryGuildFlag();
    }

    /// <summary>
    /// Whether the role has an unfinished quest in a night city. Its progress is more important to the player than the loot.
    /// </summary>
    private static bool HasHuntQuest(CRoleObject role) => role.Get<QuestLog>().taskRecordData.GetAllData().Values.Any(static quest =>
        quest is { isRuning: true, taskStage: TaskStages.TASK_STAGE_ACTIVE }
        && TemplateManager.GetTemplateData<SceneClientData>()?.IsNightCity(UtilTools.IntParse(quest.Template?.Scene)) == true);

    protected override void Exit()
    {
        PlayerMainPanel.Get<RideButtons>()?.SetAttackFlagState(false);
        Need("DropFlagBtn").Active = false;
        // An empty list leaves no flag rows behind, and the callback has nothing to run for.
        _flags!.Show<GuildFlagInfo>([], static (_, _) => { });
    }

    private void ShowNightCityDropInfo()
    {
        // The record is kept per drop limit type. Values 1 and 2 are the first loot's total and
        // bonus, 3 and 4 the second's. The total includes the bonus, so it is subtracted before
        // display: 36300 with a bonus of 6050 shows as 30250 and 6050.
        var row = Role!.Get<SecretScenes>().dcDropRecordData.GetValue(GameSceneManager.DropLimitType);
        void ShowAmounts(string group, int total, int bonus) => BindTextFormat(Need<Text>($"NightCityMoudle/MainBg/{group}/Text"),
            "PlayerMainPanel_NightCityRate", row.GetValue(total) - row.GetValue(bonus), row.GetValue(bonus));
        ShowAmounts("Group2", 1, 2);
        ShowAmounts("Group3", 3, 4);
    }

    /// <param name="notifies">Whether to show a message when the daily limit is reached.</param>
    private void ShowNightCityMonsterDropInfo(bool notifies)
    {
        int killed = Role!.Get<SecretScenes>().dropLimitRecordData.GetValue(GameSceneManager.DropLimitType).GetValue(1),
            max = GameConfigManager.GetIntVal("NightCityMaxMonster");
        BindTextFormat(Need<Text>("NightCityMoudle/MainBg/Group1/Text"), "PlayerMainPanel_NightCityMonKilled", killed, max);
        // Equality brings the offer when the count arrives at the limit, and not again for counts
        // above it. isNeeded ties the offer to the night city mode, as it makes no sense once the
        // player has left.
        if (notifies && killed == max)
            SystemPrompt.ShowOffer(
                TextManager.GetUIString("NightCity_MaxMonster"), static () => UIManager.CreatePanel<ActivityPanel>(),
                sureText: "NightCity_SureTip", cancelText: "NightCity_CanelTip",
                seconds: GameConfigManager.GetIntVal("NightCityMaxMonsterTime"),
                isNeeded: static () => MainModes.Current == MainMode.NightCity);
    }

    private void ShowNightCityFlagInfo()
    {
        // Callbacks and property changes can lead here, so the role and its flags are checked
        // before anything is drawn.
        if (Role is not { } role || Flags is not { } flags)
            return;
        // Both values are gathered while the rows are drawn, so the lines below depend on Show
        // having run its callback for each flag. With one of two flags planted, isPlanted is true
        // and isFull false. Without a guild the list is empty and isFull stays true, which is why
        // the test for the button looks at membership first.
        bool isMember = role.IsJionGuild(), isPlanted = false, isFull = true;
        _flags!.Show<GuildFlagInfo>(isMember ? flags.guildFlagDic.Values : [], (row, flag) =>
        {
            ShowFlag(row, flag);
            isPlanted |= flag.Point != null;
            isFull &= flag.Point != null;
        });
        Need("DropFlagBtn").Active = IsMaster;
        Need("NightCityMoudle/Scroll View").Active = Need("NightCityMoudle/Box").Active = isMember;
        Need<Text>("NightCityMoudle/Box/Icon1/redPoint/Num").Content = $"{flags.curNCBoxNum}";
        Need("NightCityMoudle/Box/Icon1/redPoint").Active = flags.curNCBoxNum != 0;
        // The box icon is dimmed to 0.45 when no box is waiting, but it can still be clicked:
        // OpenBox then shows a preview of the awards.
        Need<UISprite>("NightCityMoudle/Box/Icon1/Icon").Color =
            Engine.Windows.Styles.Palette.GoldLight with { A = flags.curNCBoxNum != 0 ? 1 : 0.45f };
        // Shown to players without a guild, who can look for one, and to members while a flag is
        // missing. The master has DropFlagBtn instead, and with all flags planted there is nothing
        // to ask for.
        Need("NightCityMoudle/MainBg/Group4/Button").Active = !isMember || (!isFull && !IsMaster);
        // One planted flag is enough for the configured rate. A second one doesn't raise the
        // number shown.
        Need<Text>("NightCityMoudle/MainBg/Group4/Text").Content = UtilTools.FormatWith("+{0}%",
            isPlanted ? GameConfigManager.GetIntVal("NightCityFlagRate") : 0);
        SetRoleState();
    }

    private void ShowFlag(Node row, GuildFlagInfo flag)
    {
        Text TextIn(string path) => row.Find(path)!.GetComponent<Text>()!;
        TextIn("Name").Content = TextManager.GetUIString($"NightCity_FlagName{flag.flagType}");
        (row.Find("SetPart")!.Active, row.Find("NoSetPart")!.Active) = (flag.Point != null, flag.Point == null);
        var time = TextIn("SetPart/Time");
        // Stopped before the cases below, because two of them start no new countdown, and an old
        // one would go on writing into this text.
        CountDown.Stop(time);
        if (flag.Point is not { } point)
        {
            // The master check runs at the click, not when the row is drawn, so it follows the
            // current position. For other members a click on an unplanted flag does nothing.
            BindButton(row.GetComponent<Button>(), () =>
            {
                if (IsMaster)
                    UIManager.CreatePanel<NightCitySelectPanel>();
            });
            return;
        }
        row.Find("SetPart/Hp")!.GetComponent<Slider>()!.Value = flag.hp;
        // hp is a fraction, so 0.412 shows as 41%.
        TextIn("SetPart/lblHp").Content = UtilTools.FormatWith("{0}%", (int)Math.Round(flag.hp * 100));
        // With the boxes at their maximum no countdown starts, and so no new request follows from
        // this row either.
        if (Flags!.curNCBoxNum >= GameConfigManager.GetIntVal("NightCityMaxBox"))
            time.Content = TextManager.GetUIString("NightCity_MaxBoxTip");
        else
        {
            // No message comes if the player doesn't get the next box. So the times are requested after each countdown.
            CountDown.Start(time, flag.time,
                static left => UtilTools.FormatWith(TextManager.GetUIString("NightCity_Time"), UtilTools.TimeFormatWithoutHour(left)),
                onEnd: GuildFlags.QueryGuildFlag);
        }

        // No action is passed, so auto combat starts on arrival. The result isn't needed here:
        // WalkToFlag shows the notice itself if the level is too low.
        BindButton(row.GetComponent<Button>(), () => NightCities.WalkToFlag(point));
    }

    /// <summary>
    /// Accepts a waiting box. With none waiting, or without flag data, where the comparison with
    /// null is false, it shows the configured awards as a preview.
    /// </summary>
    private static void OpenBox()
    {
        if (Flags?.curNCBoxNum > 0)
            GuildFlags.OnLogicAcceptNCFlagAward();
        else
            TaskAwardPanel.Show(AwardManager.ConvertToList(GameConfigManager.GetStrVal("NightCityAwardStr")),
                TaskAwardPanel.AwardType.NightCity, false);
    }

    /// <summary>
    /// The button asks the master for a flag, and is disabled if the member has asked already. Players without a guild get to the list of
    /// guilds, once guilds are unlocked.
    /// </summary>
    private void SetRoleState()
    {
        var button = Need<Button>("NightCityMoudle/MainBg/Group4/Button");
        // The mark counts only for members, so a player without a guild keeps a usable button that
        // leads to the guild list.
        bool isMember = Role?.IsJionGuild() == true, hasAsked = isMember && Role!.IntOf(ObjPropDefine.IsTipGuildMaster, 0) != 0;
        button.Usable = !hasAsked;
        BindText(Need<Text>("NightCityMoudle/MainBg/Group4/Button/Text"),
            hasAsked ? "NightCity_HasLink" : isMember ? "NightCity_LinkGuild" : "NightCity_JionInGuild");
        // isMember is fixed when the button is bound. That holds because Enter has a change of
        // guild name or position run this method again.
        BindButton(button, () =>
        {
            if (isMember)
                GuildFlags.OnLogicAskGuildFlag();
            else if (Role!.Get<Functions>().CheckFuncActivity(FuncType.Guild, false))
                UIManager.CreatePanel<GuildListPanel>();
            else
                ShowTipText("Guild_UnLockTips");
        });
    }
}
