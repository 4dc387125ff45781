/*
 * Shows a list of award items with a title and buttons that depend on the award type. Show hands
 * the window to Interruptions.Open, whose callback runs RefreshAwardItems to store the arguments
 * in fields and fill the window. The button handlers work from those fields later: confirming can
 * raise item notices, and both confirming and adding a friend close the window and then call
 * OfferNext, which may propose another kidnapping or lesson. CancelBtn and Mask only close the
 * window.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using static Orrin.Client.Quests.TaskAwardPanel.AwardType;

namespace Orrin.Client.Quests;

/// <summary>Shows an award. Several awards are shown one after the other.</summary>
public sealed class TaskAwardPanel : PanelLogic
{
    private const int NoSound = 0;
    private const int GainSound = 122;

    /// <summary>
    /// ZhuZhenSuccess and ZhuZhenFale have no title here, so RefreshAwardItems leaves the title
    /// text untouched for them. Some types share a key, such as Tower and TowerTomorrow.
    /// </summary>
    private static readonly Dictionary<AwardType, string> s_titles = new()
    {
        [taskAward] = "AwardPanel_TaskAward",
        [escortSuccess] = "AwardPanel_EscortSuccess",
        [escortOverTime] = "AwardPanel_EscortOverTime",
        [escortBeDestory] = "AwardPanel_EscortBeDestory",
        [escortRub] = "AwardPanel_EscortRub",
        [escortFree] = "AwardPanel_EscortFree",
        [campBattle] = "CampBattle_Title",
        [rank] = "RankTitle",
        [mailReward] = "AwardPanel_Mail",
        [sign] = "Sign_Award",
        [wanted] = "TaskAwardPanel_wanted",
        [borderShowAward] = "AwardPanel_borderShow",
        [activity] = "Activity_Award",
        [getAward] = "AwardTitle",
        [wantedCanReceive] = "WantedReward",
        [wantedCannotReceive] = "WantedReward",
        [Worship] = "WorshipReward_Title",
        [AwardType.Tower] = "PolishTowerPanel_EveryDayAward",
        [TowerTomorrow] = "PolishTowerPanel_EveryDayAward",
        [Kidnap] = "AwardPanel_TaskAward",
        [NightCity] = "AwardPanel_NightTitle",
        [GuildTeach] = "GT39",
        [TeamSecretSweep] = "AwardPanel_TeamSecretSweepTitle",
    };

    private List<PackDataViewBaseItem> _items = [];
    /// <summary>
    /// Still needed after HideSelf, because OfferNext reads it then, so closing mustn't reset it.
    /// </summary>
    private AwardType _type;
    private bool _showsNotices;
    private string _friend = "";

    /// <summary>The reason for the award.</summary>
    public enum AwardType
    {
        taskAward = 0,
        escortSuccess = 1,
        escortOverTime = 2,
        escortBeDestory = 3,
        escortRub = 4,
        escortFree = 5,
        campBattle = 6,
        rank = 7,
        mailReward = 8,
        sign = 9,
        wanted = 10,
        borderShowAward = 11,
        activity = 12,
        getAward = 13,
        wantedCanReceive = 14,
        wantedCannotReceive = 15,
        Worship = 16,
        ZhuZhenSuccess = 17,
        ZhuZhenFale = 18,
        Tower = 19,
        TowerTomorrow = 20,
        Kidnap = 21,
        NightCity = 22,
        GuildTeach = 23,
        TeamSecretSweep = 24,
    }

    /// <param name="addToHeadFlow">Whether notices of the items appear when the player confirms.</param>
    /// <param name="friend">A player who can be added as a friend; empty for none.</param>
    /// <param name="detail">A value for the title of some types.</param>
    [OpenWith]
    public static void Show(
        List<PackDataViewBaseItem>? items, AwardType type, bool addToHeadFlow = true, string friend = "", object? detail = null) =>
        Interruptions.Open<TaskAwardPanel>(Speech.Award, window => window.RefreshAwardItems(items, type, addToHeadFlow, friend, detail));

    /// <summary>
    /// The fields are set before anything is drawn because ShowTower reads _type. A null list
    /// becomes an empty one, so Confirm can filter _items without a check.
    /// </summary>
    private void RefreshAwardItems(List<PackDataViewBaseItem>? items, AwardType type, bool addToHeadFlow, string friend, object? detail)
    {
        (_items, _type, _showsNotices, _friend) = (items ?? [], type, addToHeadFlow, friend);

        // Without notices, it is only a preview of a box that can't be opened yet.
        string? title = type == activity && !addToHeadFlow ? "Activity_AwardAhead" : s_titles.GetValueOrDefault(type);
        if (title != null)
            Need<Text>("PanelTitle").Content = UtilTools.FormatWith(TextManager.GetString(title) ?? "", detail);
        AwardCells.Show(Need("Awards"), _items);
        ShowTower();
        // Just one of these two buttons is visible: for wantedCanReceive the reward must be
        // requested with a message, while the other types only need confirming.
        Need("TryGetBtn").Active = type == wantedCanReceive;
        Need("ConfirmBtn").Active = type != wantedCanReceive;
        BindText("ConfirmBtn/Text", type == TowerTomorrow ? "TowerTomorrowAward" : "CampPanel_Sure");
        Need("AddFriendBtn").Active = friend.Length > 0;
        // Filled in even for an empty name, since the button is hidden then. The name comes from
        // the caller, not from the string table, so it is escaped before it goes into the format.
        Need<Text>("Root/Btns/AddFriendBtn/Tip").Content = UtilTools.FormatWith(
            TextManager.GetUIString("FriendPanel_Title_AddFriendFormat"), Text.Escape(friend));
        PlayOpenAnimation(Need("Root"));
    }

    protected override void OnInit()
    {
        // Confirm plays GainSound itself when it shows notices, so the button gets no click sound
        // of its own.
        BindButton(Need<Button>("ConfirmBtn"), Confirm, soundIndex: NoSound);
        BindButton("CancelBtn", HideSelf);
        BindButton("Mask", HideSelf);
        BindButton("AddFriendBtn", OnClickAddFriendBtn);
        BindButton("TryGetBtn", () =>
        {
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, MessageDefine.WantedC2SMsg.OFFER_REWARD_CS_TAKE_TASK_REWARD);
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams) => PlayerMainPanel.Get<SkillBar>()?.SetPressState(false);

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    private void ShowTower()
    {
        bool isTower = _type is AwardType.Tower or TowerTomorrow;
        Need("towerDes").Active = isTower;
        // The floor shown is one below the current one: if GetCurFloor returns 8, the text gets 7.
        // Without a role, the text isn't set.
        if (isTower && ObjectManager.mRole is { } role)
            BindTextFormat(Need<Text>("towerDes"), "TowerMaxFloor", role.Get<Features.Dungeons.Tower>().towerRecordData.GetCurFloor() - 1);
    }

    private void Confirm()
    {
        // Notices need the role's pick panel. Without it, confirming skips both the sound and the
        // notices, but still closes the window and calls OfferNext.
        if (_showsNotices && ObjectManager.mRole?.mItemPickPanel != null)
        {
            SoundControl.PlayUIAudio(GainSound);
            // Leaves out Capital items. An item without itemInfo is kept, since null differs from
            // the number it is compared with.
            Gains.ShowPickedUp(_items.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital));
        }

        HideSelf();
        OfferNext();
    }

    /// <summary>
    /// Raises no notices, even if _showsNotices is set, but goes on to OfferNext as Confirm does.
    /// </summary>
    private void OnClickAddFriendBtn()
    {
        ObjectManager.mRole?.Get<Friendships>().AddFriend(_friend);
        HideSelf();
        OfferNext();
    }

    /// <summary>Offers another kidnapping, or another lesson.</summary>
    private void OfferNext()
    {
        // A missing role gives null, which isn't true, so no prompt appears. The callback looks
        // the role up again when it runs, and without a role its arguments, including Nation,
        // aren't evaluated.
        if (_type == Kidnap && ObjectManager.mRole?.Get<Hostages>().MayTakeAnother == true)
            SystemPrompt.ShowMsgBox("", TextManager.GetString("KidnapSuccess_Goon"), PromptType.Style.CANCEL_OK,
                static _ => ObjectManager.mRole?.Get<DailyActivities>().OnActivityPathFinding(
                    TaskType.SubType.CRITERIA_TYPE_KIDNAP, ObjectManager.mRole.Nation, null));
        else if (_type == AwardType.GuildTeach)
            ObjectManager.mRole?.Get<Features.Guild.GuildTeaching>().ShowGuildTeachTip();
    }
}
