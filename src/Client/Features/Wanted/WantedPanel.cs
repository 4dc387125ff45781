/*
 * Shows three lists of bounties in one panel: the open board, the player's own bounties and the
 * accepted hunts. OpenPage selects a page, empties the list and sends the request; rows appear
 * only when Bounties fires ListsChanged and Refresh finds data for the page that is open at that
 * moment. _curActivePanel links these two steps. The row classes fill pooled rows and run the
 * countdowns. Clicks that open a profile, a chat or the accept question go back through callbacks
 * from the panel, while adding gold, collecting and giving up go from the row to Bounties.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Client.Messages.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Wanted;

/// <summary>The bounties: those of other players on the board, the player's own, and those that the player hunts.</summary>
public sealed class WantedPanel : PanelLogic
{
    /// <summary>
    /// The open page, or none before the first OpenPage. OnRole falls back to the board only while
    /// this is none, so a page selected earlier is kept.
    /// </summary>
    private SubPanel _curActivePanel;

    /// <summary>
    /// The names matter, not just the numbers: OpenPage uses them to find a page's toggle node,
    /// with "Wanted" in place of WantedList. Renaming a member breaks that lookup.
    /// </summary>
    public enum SubPanel
    {
        none = 0,
        WantedList = 1,
        WantedRank = 2,
        RewardRank = 3,
        MyWanted = 4,
        MyReward = 5,
        worldWanted = 6,
    }

    protected override void OnInit()
    {
        CreateRowPool<WantedItem>(Need("WantedItem"));
        CreateRowPool<MyWantedItem>(Need("MyWantedItem"));
        CreateRowPool<MyRewardItem>(Need("MyRewardItem"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Button_Publish", static () => UIManager.CreatePanel<WantedPublishPanel>());
        foreach (var (toggle, page) in ((string, SubPanel)[])[("Wanted", SubPanel.WantedList),
            ("MyWanted", SubPanel.MyWanted), ("MyReward", SubPanel.MyReward)])
            BindToggle(Node.FindBelow(toggle)!.GetComponent<Toggle>(), isOn =>
            {
                if (isOn)
                    SelectList(page);
            });
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Bounties>().ListsChanged.Add(this, Refresh);
        role.Changes(ObjPropDefine.PropDayChaseNum).Add(this, _ => OnUpdateTimes(role));
        OnUpdateTimes(role);
        // Calls OpenPage and not SelectList, which would skip a page that is already current and
        // so send no request for this role.
        OpenPage(_curActivePanel == SubPanel.none ? SubPanel.WantedList : _curActivePanel);
    }

    public void SelectList(SubPanel type)
    {
        if (type != _curActivePanel)
            OpenPage(type);
    }

    /// <summary>A bounty's remaining time as a text.</summary>
    public static string TimeLeft(long seconds) =>
        seconds < 1 ? TextManager.GetUIString("WantedPanel_RemainTime_OutTime") : TimeSpan.FromSeconds(seconds) switch
        {
            { Days: > 0 } left => UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_Day"), left.Days, left.Hours),
            { Hours: > 0 } left => UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_H"), left.Hours, left.Minutes),
            { Minutes: > 0 } left =>
                UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_Min"), left.Minutes, left.Seconds),
            _ => TextManager.GetUIString("WantedPanel_RemainTime_Lessthen1min"),
        };

    private void OpenPage(SubPanel type)
    {
        // Must be set before the toggle. Switching the toggle on can call SelectList with the same
        // page, and that call does nothing only because the field already holds the new value; in
        // the other order the two methods would call each other.
        _curActivePanel = type;
        Node.FindBelow($"{(type == SubPanel.WantedList ? "Wanted" : type)}")!.GetComponent<Toggle>()!.IsOn = true;
        var (title, request) = type switch
        {
            SubPanel.MyWanted => ("WantedPanel_Button_MyWanted", Bounties.OnLogicWantedRequestMyWantedList),
            SubPanel.MyReward => ("WantedPanel_Button_MyReward", Bounties.OnLogicWantedRequestMyRewardList),
            _ => ("WantedPanel_Button_WantedList", (Action)Bounties.OnLogicWantedRequestWantedList),
        };
        Need<Text>("PageTitle").Content = TextManager.GetUIString(title);
        // The old rows and the empty text go before the request is sent, so the former page's
        // content doesn't stand under the new title while the answer is on its way.
        LoopScrollManager.Clear(Need<RecyclingList>("List"));
        Need("Text_Null").Active = false;
        request();
    }

    private void OnUpdateTimes(CRoleObject role) =>
        BindTextFormat(Need<Text>("Times"), "DayChaseNum", role.Get<Bounties>().dayChaseNum, Bounties.GetConfig("WantedMaxTime"));

    private void Refresh(Bounties bounties)
    {
        var list = Need<RecyclingList>("List");
        // A case needs both the open page and its list. A list that is still null matches no case
        // and leaves the page as OpenPage cleared it, while an empty one matches and shows the
        // empty text.
        switch (_curActivePanel)
        {
            case SubPanel.WantedList when bounties.wantedItemList is { } open:
                // A localState of 1 means that the bounty can be taken, 0 that it is among the
                // tracked hunts already. It has to be set before the rows are shown, because
                // WantedItem.Show takes the button's state and label from it.
                foreach (var bounty in open)
                    bounty.localState = bounties.wantedTrackRecordData.HasKey(bounty.uID) ? 0 : 1;
                ShowEmptyText(open.Count, "WantedPanel_Null_WantedList");
                ShowRows<WantedItem>(list, open.Count, (item, index) => item.Show(open[index], Accept, ShowPlayer));
                break;
            case SubPanel.MyWanted when bounties.myWantedItemList is { } own:
                ShowEmptyText(own.Count, "MyWantedItem_Null");
                ShowRows<MyWantedItem>(list, own.Count, (item, index) => item.Show(own[index], ShowPlayer));
                break;
            case SubPanel.MyReward when bounties.myRewardItemList is { } hunts:
                ShowEmptyText(hunts.Count, "MyReawrdItem_Null");
                ShowRows<MyRewardItem>(list, hunts.Count,
                    (item, index) => item.Show(hunts[index], ShowPlayer, ChatModule.OpenChatForPrivate));
                break;
        }
    }

    private void ShowEmptyText(int count, string key)
    {
        Need("Text_Null").Active = count == 0;
        Need<Text>("Text_Null").Content = TextManager.GetUIString(key);
    }

    private void Accept(WantedItemData bounty)
    {
        // Reaching the limit is enough to refuse: if WantedMaxTime is 3, a dayChaseNum of 3 gets
        // the message and 2 gets the question. The request goes out only when the player agrees.
        if (ObjectManager.mRole?.Get<Bounties>().dayChaseNum >= Bounties.GetConfig("WantedMaxTime"))
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("WantedPanel_TimesMax"));
        else
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("WantedPanel_MsgBox_ConfirmTitle"),
                UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_MsgBox_ConfirmContent"),
                    Text.Escape(bounty.targetName), bounty.award),
                PromptType.Style.CANCEL_OK, _ => Bounties.OnLogicWantedGetTask(bounty.uID), owner: this);
    }

    private static void ShowPlayer(string name) => ThirdRolePanel.Show(name);
}

/// <summary>A bounty of another player.</summary>
[Layout("WantedPanel/WantedItem")]
public sealed class WantedItem : SubPanelLogic
{
    public void Show(WantedItemData bounty, Action<WantedItemData> accept, Action<string> showPlayer)
    {
        Open();
        Need<Text>("Name").Content = Text.Escape(bounty.targetName);
        BindText("Award", $"{bounty.award:N0}");
        BindTextFormat(Need<Text>("Publisher"), "WantedPanel_Publisher", Text.Escape(bounty.pulisherName));
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(bounty.targetJob, bounty.sex);
        var button = Need<Button>("TakeBtn");
        button.Usable = bounty.localState == 1;
        Need<Text>("TakeBtn/GetText").Content = TextManager.GetUIString(bounty.localState == 1 ? "WantedPanel_Get" : "WantedPanel_Get1");
        // A negative time is raised to 0, which TimeLeft shows as expired. Otherwise it names the
        // two largest units: 90,061 seconds give 1 day and 1 hour, 3,700 give 1 hour and 1 minute,
        // and 59 give the text for less than a minute. The end callback turns the button off, so a
        // bounty that runs out while on show can't be taken.
        CountDown.Start(Need<Text>("Time"), Math.Max(0, bounty.GetRemainTime()),
            static left => WantedPanel.TimeLeft(left), () => button.Usable = false);
        // The row may have shown another bounty before, so the new binding has to replace the old
        // one and not join it.
        BindButton(button, () => accept(bounty), isClear: true);
        BindButton(Node.GetComponent<Button>(), () => showPlayer(bounty.targetName), isClear: true);
    }
}

/// <summary>A bounty of the player's own. The player can add to the award, and take it back if the bounty expires.</summary>
[Layout("WantedPanel/MyWantedItem")]
public sealed class MyWantedItem : SubPanelLogic
{
    /// <summary>
    /// The values that ShowState accepts in MyWantedItemData.state; any other makes it throw.
    /// </summary>
    private const int Running = 1;
    private const int Completed = 2;
    private const int Expired = 3;

    public void Show(MyWantedItemData bounty, Action<string> showPlayer)
    {
        Open();
        Need<Text>("Name").Content = Text.Escape(bounty.targetName);
        BindText("Award/Num", $"{bounty.awardNum:N0}", isPath: true);
        BindText("Accept/Num", $"{bounty.receiveNum}", isPath: true);
        Need<UISprite>("hero01").spriteName = UtilTools.GetSpriteName(bounty.job, bounty.sex);
        BindButton(Node.GetComponent<Button>(), () => showPlayer(bounty.targetName), isClear: true);
        ShowState(bounty);
    }

    /// <summary>
    /// Draws what depends on state and time. It is separate from Show because the countdown calls
    /// it again at its end: the time left is then 0, and the row changes from adding gold to the
    /// expired texts without a new answer from the server.
    /// </summary>
    private void ShowState(MyWantedItemData bounty)
    {
        // A reused row may still run the countdown of its former bounty, which would write over
        // the fixed text set below.
        CountDown.Stop(Need<Text>("Time"));
        long left = bounty.GetRemainTime();
        // Only a completed or expired bounty gets a text key in time, and the length of time later
        // decides two things: fixed text or countdown, and collecting or adding gold. State 1 with
        // 0 seconds left, for example, counts as expired, so the button calls
        // OnLogicWantedGetReward.
        var (time, label) = bounty.state switch
        {
            Completed => ("MyWantedItem_Time_Complete", "MyWantedItem_Button_Complete"),
            Running when left > 0 => ("", "MyWantedItem_Button_Add"),
            Running or Expired => ("MyWantedItem_Time_OutTime", "MyWantedItem_Button_OutTime"),
            _ => throw new ArgumentOutOfRangeException(nameof(bounty), $"Wrong MyWanted Task State {bounty.state}"),
        };
        Need<Text>("Button/ButtonText").Content = TextManager.GetUIString(label);
        if (time.Length > 0)
            Need<Text>("Time").Content = TextManager.GetUIString(time);
        else
            CountDown.Start(Need<Text>("Time"), left, static seconds => WantedPanel.TimeLeft(seconds), () => ShowState(bounty));
        BindButton(Need<Button>("Button"), () =>
        {
            if (time.Length > 0)
                Bounties.OnLogicWantedGetReward(bounty.uID);
            else
                AddReward(bounty.uID);
        }, isClear: true, coolTime: 0.8f);
    }

    private static void AddReward(string id)
    {
        int minReward = Bounties.GetConfig("MinAddReward");
        if (ObjectManager.mRole?.Get<Purse>() is not { } purse
            || !purse.HaveEnoughMoney(CapitalType.CAPITAL_Gold, minReward, jumpTo: true, showTip: true))
            return;
        // Holdings beyond 2,147,483,647 are capped, since the bare cast from long would overflow.
        // The check above has made sure that the player owns at least minReward, so the prompt's
        // range isn't empty.
        int gold = (int)Math.Min(int.MaxValue, purse.moneyData.MGold);
        SystemInputPrompt.ShowIntInput(TextManager.GetUIString("MyWantedItem_AddPanel_Title"),
            UtilTools.FormatWith(TextManager.GetUIString("MyWantedItem_AddPanel_Content"), minReward, $"{gold:N0}"),
            okCallback: reward =>
            {
                // Checked again with the amount entered, because the gold may have changed while
                // the prompt was open.
                if (purse.HaveEnoughMoney(CapitalType.CAPITAL_Gold, reward, jumpTo: true, showTip: true))
                    Bounties.OnLogicWantedAddReward(id, reward);
            }, minNum: minReward, maxNum: gold);
    }
}

/// <summary>A bounty that the player hunts.</summary>
[Layout("WantedPanel/MyRewardItem")]
public sealed class MyRewardItem : SubPanelLogic
{
    public void Show(MyRewardItemData hunt, Action<string> showPlayer, Action<string> talk)
    {
        Open();
        Need<Text>("Name").Content = Text.Escape(hunt.targetName);
        BindText("Award", $"{hunt.award:N0}");
        BindTextFormat(Need<Text>("Publisher"), "WantedPanel_Publisher", Text.Escape(hunt.publisherName));
        BindTextFormat(Need<Text>("Hunters"), "WantedPanel_Hunters", hunt.reciveNum);
        // Keeps the job within 1 to 3 for the sprite's name: a job of 0 gives the head for 1, and
        // 5 gives the one for 3.
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(Math.Clamp(hunt.targetJob, 1, 3), hunt.targetSex);
        CountDown.Start(Need<Text>("Time"), Math.Max(0, hunt.GetRemainTime()), static left => WantedPanel.TimeLeft(left));
        BindButton(Need<Button>("TalkBtn"), () => talk(hunt.publisherName), isClear: true);
        BindButton(Need<Button>("GiveUpBtn"), () => Bounties.OnLogicWantedGiveUpTask(hunt.uid), isClear: true, coolTime: 0.8f);
        BindButton(Node.GetComponent<Button>(), () => showPlayer(hunt.targetName), isClear: true);
    }
}
