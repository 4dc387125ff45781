/*
 * Runs the guild's part of the main window. Enter chooses between two setups: in the hall it shows
 * quests, guides and activities, and in the boss fight it shows damage and time. Each setup adds
 * listeners to the role's features, and later changes arrive through these, so the display follows
 * the data instead of polling it. In the hall the listeners are added first, then the known state
 * is drawn, and only then is the server asked for news. Exit removes the quest entries and resets
 * the damage counter for the next visit.
 */
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using static Orrin.Data.Tables.TaskType.Type;

namespace Orrin.Client.Features.Guild;

/// <summary>
/// The main window in two scenes: in the guild's hall, with the guild's quests and the evening's activities, and in the fight against the
/// guild's boss.
/// </summary>
public sealed class GuildBlock() : ModeBlock(MainMode.GuildStation, MainMode.GuildBoss)
{
    /// <summary>Higher group ids are those of teams that fight thieves.</summary>
    private const int MaxNormalGroupId = 99_999;
    private const double DamageTweenSeconds = 0.5;
    private const float TransferSeconds = 2;
    /// <summary>
    /// The height of the boss guide while the beast isn't there and only its text shows.
    /// </summary>
    private const float RowHeight = 32;

    /// <summary>Has room for the name and health of the beast.</summary>
    private const float BossRowHeight = 56;

    /// <summary>
    /// Holds at most one entry for each kind of quest. Number is the quest's taskNo, by which
    /// RefreshTask tells whether the entry still shows the same quest.
    /// </summary>
    private readonly Dictionary<TaskType.Type, (int Number, QuestEntry Entry)> _entries = [];
    /// <summary>
    /// The damage shown last, from which the next count upwards starts.
    /// </summary>
    private long _lastDamage;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("ApplyGuild/ApplyGuildImage/ApplyGuildBtn"), () => SystemPrompt.ShowMsgBox(
            "UI_Tips", TextManager.GetString("GuildPanel_ApplyApply"), PromptType.Style.CANCEL_OK,
            static _ => UIManager.CreatePanel<GuildListPanel>()));
        BindButton(Need<Button>("GuildPanel/BtnRewardDancer"), static () => UIManager.CreatePanel<GuildDancerPanel>());
        BindButton(Need<Button>("GuildPanel/Btns/bg/DataBtn"), () => PlayerMainPanel.Get<BossBlock>()?.OnClickDemageRankToggle());
        BindButton(Need<Button>("GuildPanel/Btns/bg/QuitActivity"), Leave);
        BindButton(Need<Button>("GuildGroup/GuideDrink"), static () => GuildLife.WalkTo("GuildWinePosition"));
        // The visibility of the reward button doubles as the state here: while
        // UpdateRewardBtnState shows it, a click opens the reward window, and otherwise the role
        // walks to the feast.
        BindButton(Need<Button>("GuildGroup/GuideDancer"), () =>
        {
            if (Need("BtnRewardDancer").Active)
                UIManager.CreatePanel<GuildDancerPanel>();
            else
                GuildLife.WalkTo("GuildWinePosition");
        });
        BindButton(Need<Button>("GuildGroup/GuideBoss"), static () => Role?.Get<GuildLife>().WalkToBeast());
        BindButton(Need<Button>("GuildGroup/GuideKidnap"), () =>
        {
            HangUpManager.CloseHangup();
            Role?.Get<GuildLife>().FindRoadGuildKidnapper();
        });
        BindButton(Need<Button>("GuildGroup/GuideHunt"), () =>
        {
            HangUpManager.CloseHangup();
            UIManager.CreatePanel<NightCitySelectItemPanel>();
        });
    }

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        if (mode == MainMode.GuildStation)
            OpenGuildStationPanel(role, role.Get<GuildLife>());
        else
            EnterGuildBossScene(role.Get<GuildLife>());
    }

    protected override void Exit()
    {
        // The keys are copied first because DestroyGuildTaskItem removes from the dictionary
        // during the loop.
        foreach (var type in _entries.Keys.ToArray())
            DestroyGuildTaskItem(type);
        Node.GetComponent<BossBlock>()!.ShowRanking(false);
        // The next fight begins with the text "0", so its counting must start from 0 too.
        _lastDamage = 0;
    }

    // The hall

    private void OpenGuildStationPanel(CRoleObject role, GuildLife guild)
    {
        Show(Need("GuildTab"), Need("GuildPanel"));
        Node.GetComponent<PlayerMainPanel>()!.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.Guild]();
        // All three guides start hidden. The calls further down show those that apply.
        foreach (string guide in (string[])["GuideDrink", "GuideBoss", "GuideDancer"])
            Node.FindBelow(guide)!.Active = false;
        Need("GuildPanel/Btns/bg/DataBtn").Active = Need("BtnRewardDancer").Active = false;

        role.Changes(ObjPropDefine.DailyDrinkTimes).Add(this, _ => UpdateGuildDrinkGuide(guild));
        role.Changes(ObjPropDefine.PropGroupID).Add(this, ShowGroup);
        role.Changes(ObjPropDefine.UsedKidnapNum).Add(this, _ => ShowTasks());
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, _ => ShowTasks());
        // Only the mode is taken from the event. ShowActivity reads the state itself from the
        // guild, where it is stored before the event is raised.
        guild.guildActivityStateCallBack.Add(this, state => ShowActivity(guild, state.Mode));
        guild.DancersRewarded.Add(this, UpdateRewardBtnState);
        guild.BeastHealthChanged.Add(this, UpdateBossHP);

        // The server's time decides which day's timetable applies. It may arrive after the login.
        UtilTools.CorrectionTime.Add(this, _ => ShowActivity(guild, GuildActivityMode.Boss));
        role.Get<WorldBosses>().QueryBossRankInfo.Add(this, static bosses => PlayerMainPanel.Get<BossBlock>()?.ShowRanks(bosses));

        // Draws what is known already, since the listeners above only report later changes.
        ShowTasks();
        ShowGroup(role);
        ShowActivity(guild, GuildActivityMode.Boss);
        ShowActivity(guild, GuildActivityMode.Dinner);
        // The queries come after the listeners, so that no answer can arrive unheard.
        GuildLife.OnLogicQueryGuildBossActivity();
        GuildLife.OnLogincQueryDancerState();
        // Carries out what the player came for, such as walking to the kidnapper. It runs once:
        // the action is cleared before it is called.
        guild.RunHallAction();
    }

    /// <summary>Leaves the fight against thieves, or else the hall.</summary>
    private static void Leave()
    {
        if (Role is { groupID: > MaxNormalGroupId })
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("GuildBreakTipTitle"), TextManager.GetUIString("GuildBreakTipQuitContent"),
                PromptType.Style.CANCEL_OK,
                static _ => Following.Send(TeamPanel.SubMessageId.LeaveTeam),
                isNeeded: static () => Role is { groupID: > MaxNormalGroupId });
        else
            SystemPrompt.ShowMsgBox("UI_Tips", TextManager.GetString("GUildInfoPanel_LeaveStation"), PromptType.Style.CANCEL_OK, static _ =>
                PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(GuildLife.OnLogicLeaveGuildStation,
                    PlayerMainPanel.TransformIconType.TRANSFORM, TransferSeconds));
    }

    /// <summary>
    /// A group id of 100,000 or more means the fight against thieves, which turns automatic
    /// fighting on. With a lower id, or −1 for none, it is turned off, also when the hall has just
    /// been opened.
    /// </summary>
    private void ShowGroup(CGameObject role)
    {
        bool isFighting = role.IntOf(ObjPropDefine.PropGroupID, -1) > MaxNormalGroupId;
        if (isFighting)
            HangUpManager.Hangup = true;
        else
            HangUpManager.CloseHangup();
        BindText(Need<Text>("GuildPanel/Btns/bg/QuitActivity/Text"), isFighting ? "GuildBreakLeave" : "GuildStationLeave");
    }

    private void ShowTasks()
    {
        // The result isn't needed, as no guide button stands in for a missing guild quest.
        RefreshTask(QUEST_TYPE_GUILD);
        bool mayKidnap = Role?.Get<Hostages>().MayTakeAnother == true;
        // The guide offers a new quest, so it shows only while there is none of this kind.
        // RefreshTask must stay on the left of &&: on the right it would be skipped whenever
        // mayKidnap is false, and the entry would go stale.
        Need("GuildGroup/GuideKidnap").Active = !RefreshTask(QUEST_TYPE_KIDNAP) && mayKidnap;
        Need("GuildGroup/GuideHunt").Active = !RefreshTask(QUEST_TYPE_RECOVER) && GuildActivityItem.MayHunt;
    }

    /// <summary>Shows the first quest of a kind; false without one.</summary>
    private bool RefreshTask(TaskType.Type type)
    {
        // The pattern fails without a role as well as for an empty list, and either way an old
        // entry goes.
        if (Role?.Get<QuestLog>().taskRecordData.GetTaskList(type) is not [var row, ..])
        {
            DestroyGuildTaskItem(type);
            return false;
        }
        // The same quest is updated in place. If the entry shows quest 12 and the first quest is
        // now 15, the entry is removed and a new one is built.
        if (_entries.TryGetValue(type, out var known) && known.Number == row.taskNo)
        {
            known.Entry.OnRefresh(row);
            return true;
        }
        // Without this, the assignment below would replace the old entry without OnDestory being
        // called on it.
        DestroyGuildTaskItem(type);
        Node node = Need("TaskPrefab").Copy(Need("GuildGroup"));
        // Puts the new entry above the others in the group.
        node.SiblingIndex = 0;
        _entries[type] = (row.taskNo, new(PlayerMainPanel.Get<QuestTracker>()!, row, node, isOwn: true));
        return true;
    }

    /// <summary>
    /// May be called for a kind without an entry, and then does nothing.
    /// </summary>
    private void DestroyGuildTaskItem(TaskType.Type type)
    {
        if (_entries.Remove(type, out var known))
            known.Entry.OnDestory();
    }

    /// <summary>
    /// Only the boss and the feast have something to show here; other modes pass through without
    /// effect.
    /// </summary>
    private void ShowActivity(GuildLife guild, GuildActivityMode mode)
    {
        var state = guild.GetGuildActivityState(mode);
        if (mode == GuildActivityMode.Boss)
            UpdateBossState(isOpen: state == GuildActivitysState.Open);
        if (mode != GuildActivityMode.Dinner)
            return;
        UpdateGuildDrinkGuide(guild);
        // While the dances are on, the server is asked for the player's reward, and the value
        // reaches UpdateRewardBtnState through DancersRewarded. In other states −1 hides the
        // buttons at once.
        if (state == GuildActivitysState.DancesOpen)
            GuildLife.OnLogicRequestGuildDancerAwardState();
        else
            UpdateRewardBtnState(-1);
    }

    /// <summary>
    /// Runs when the feast's state changes and after each drink. With GuildDineMaxStep at 5 and 2
    /// drinks taken, the text gets 3 and 5. A negative remainder leaves the old text.
    /// </summary>
    private void UpdateGuildDrinkGuide(GuildLife guild)
    {
        var state = guild.GetGuildActivityState(GuildActivityMode.Dinner);
        Need("GuildGroup/GuideDrink").Active = state is GuildActivitysState.DancesOpen or GuildActivitysState.DancesWillOpen;
        if (state == GuildActivitysState.DancesWillOpen)
            BindText(Need<Text>("GuildGroup/GuideDrink/Text"), "GuildInfoPanel_DancerNotOpen");
        else if (guild.GetSurplusDrinkTimes() is >= 0 and var left)
            BindTextFormat(Need<Text>("GuildGroup/GuideDrink/Text"), "GuildDrinkGuide", left,
                GameConfigManager.GetIntVal("GuildDineMaxStep"));
    }

    private void UpdateBossState(bool isOpen)
    {
        // DayOfWeek counts from 0 for Sunday. The result is null if the timetable has no boss
        // today, which hides the whole guide.
        var today = GuildLife.GetActivityUnit(GuildActivityMode.Boss, (int)UtilTools.GetLocalDataTime().DayOfWeek);
        Need("GuildGroup/GuideBoss").Active = today != null;
        // The timetable decides whether the guide shows, but the server's state decides about the
        // beast's details and the ranking button.
        Need("GuildGroup/GuideBoss/BossPart").Active = Need("GuildPanel/Btns/bg/DataBtn").Active = isOpen;
        Need("GuildGroup/GuideBoss").Area!.Height = isOpen ? BossRowHeight : RowHeight;
        if (!isOpen)
            Node.GetComponent<BossBlock>()!.ShowRanking(false);
        if (today is null)
            return;
        BindText(Need<Text>("BossPart/BossName"), TextManager.GetNameString("guild_beast"), translate: false);
        // There are three cases: the beast is there, it comes later today, or its time has passed.
        // Start is in seconds since midnight, so 72,000 is shown as 20:00.
        Need<Text>("GuildGroup/GuideBoss/Text").Content = isOpen ? TextManager.GetUIString("GuildBossGuide2")
            : UtilTools.GetLocalTotleSecond() < today.start
                ? UtilTools.FormatWith(TextManager.GetUIString("GuildBossGuide1"), $"{today.start / 3600:00}:{today.start / 60 % 60:00}")
            : TextManager.GetUIString("GuildBossGuide5");
    }

    /// <summary>
    /// The slider runs from 0 to 1, so 45 percent becomes 0.45.
    /// </summary>
    private void UpdateBossHP(int percent) => Need<Slider>("BossPart/BossHpSlider").Value = percent / 100f;

    /// <param name="state">The id of the player's reward for the dancers, 0 for none yet, or −1 while they can't be rewarded.</param>
    private void UpdateRewardBtnState(int state)
    {
        // With 0 the guide and the reward button show, with an id such as 7 only the guide, and
        // with −1 neither.
        Need("GuildGroup/GuideDancer").Active = state >= 0;
        Need("BtnRewardDancer").Active = state == 0;
        if (state < 0 || Role is not { } role)
            return;
        BindText(Need<Text>("GuildGroup/GuideDancer/Text"), state == 0 ? "GuildBossGuide4" : "GuildBossGuide3");
        // The reward's id selects the buff shown at the role's head. −1 stands for no buff, as in
        // GuildLife when the feast ends.
        role.mPlayerHeadPanel?.SetGuildDrinkBuff(role.mstrIdent,
            TemplateManager.GetTemplateData<GuildDineAwardDancingGirlData>()?.GetAddPropByID(state) ?? -1, 0);
    }

    // The guild's boss

    private void EnterGuildBossScene(GuildLife guild)
    {
        Hide(Need("map"), Need("LeftCenterPanel"));
        HideRightButtons();
        HideNotices();
        Show(Need("GuildBossDamagePanel"));
        // Matches _lastDamage, which is 0 on entering, so a first report of 0 damage needs no
        // change.
        Need<Text>("DamageNum").Content = "0";
        BindText(Need<Text>("GradeDesc"), "GuildBossDamage");
        Node.GetComponent<WayOut>()!.Begin(this, leave: GuildLife.OnLogicQuitGuildBoss, question: "ExitGuildBoss");
        guild.BossDamageChanged.Add(this, fight => RefreshDamageAndTime(fight.Damage, fight.Seconds));
        guild.BossFightOver.Add(this, static result =>
            UIManager.CreatePanel<GuildBossOverPanel>(window => window.OnShowGuildBossResult(result.Damage, result.Grade, result.Awards)));
    }

    private void RefreshDamageAndTime(long damage, int seconds)
    {
        // Comes before the comparison, because the remaining time must be updated even when the
        // damage is unchanged.
        Node.GetComponent<WayOut>()!.Begin(this, seconds);
        if (damage == _lastDamage)
            return;
        var number = Need<Text>("DamageNum");
        // Two tweens on one text would overwrite each other. The new one starts at the target of
        // the stopped one: after 1,000, a report of 2,500 counts from 1,000 to 2,500 in half a
        // second.
        Tween.Stop(number);
        Tween.Value(_lastDamage, damage, DamageTweenSeconds, value => number.Content = $"{value:N0}", number);
        _lastDamage = damage;
    }
}
