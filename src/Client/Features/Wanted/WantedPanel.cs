using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Client.Messages.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Wanted;

/// <summary>The bounties: the board with the orders of others, the player's own, and those for which he hunts.</summary>
public sealed class WantedPanel : PanelLogic
{
    private SubPanel _curActivePanel;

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
        PoolRows<WantedItem>(Need("WantedItem"));
        PoolRows<MyWantedItem>(Need("MyWantedItem"));
        PoolRows<MyRewardItem>(Need("MyRewardItem"));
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
        Ask(_curActivePanel == SubPanel.none ? SubPanel.WantedList : _curActivePanel);
    }

    public void SelectList(SubPanel type)
    {
        if (type != _curActivePanel)
            Ask(type);
    }

    /// <summary>How long an order still runs, in its two largest units.</summary>
    public static string TimeLeft(long seconds) =>
        seconds < 1 ? TextManager.GetUIString("WantedPanel_RemainTime_OutTime") : TimeSpan.FromSeconds(seconds) switch
        {
            { Days: > 0 } left => UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_Day"), left.Days, left.Hours),
            { Hours: > 0 } left => UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_H"), left.Hours, left.Minutes),
            { Minutes: > 0 } left =>
                UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_RemainTime_Min"), left.Minutes, left.Seconds),
            _ => TextManager.GetUIString("WantedPanel_RemainTime_Lessthen1min"),
        };

    private void Ask(SubPanel type)
    {
        _curActivePanel = type;
        Node.FindBelow($"{(type == SubPanel.WantedList ? "Wanted" : type)}")!.GetComponent<Toggle>()!.IsOn = true;
        var (title, ask) = type switch
        {
            SubPanel.MyWanted => ("WantedPanel_Button_MyWanted", Bounties.OnLogicWantedRequestMyWantedList),
            SubPanel.MyReward => ("WantedPanel_Button_MyReward", Bounties.OnLogicWantedRequestMyRewardList),
            _ => ("WantedPanel_Button_WantedList", (Action)Bounties.OnLogicWantedRequestWantedList),
        };
        Need<Text>("PageTitle").Content = TextManager.GetUIString(title);
        LoopScrollManager.Clear(Need<RecyclingList>("List"));
        Need("Text_Null").Active = false;
        ask();
    }

    private void OnUpdateTimes(CRoleObject role) =>
        BindTextFormat(Need<Text>("Times"), "DayChaseNum", role.Get<Bounties>().dayChaseNum, Bounties.Term("WantedMaxTime"));

    private void Refresh(Bounties bounties)
    {
        var list = Need<RecyclingList>("List");
        switch (_curActivePanel)
        {
            case SubPanel.WantedList when bounties.wantedItemList is { } open:
                foreach (var order in open)
                    order.localState = bounties.wantedTrackRecordData.HasKey(order.uID) ? 0 : 1;
                ShowNull(open.Count, "WantedPanel_Null_WantedList");
                ShowRows<WantedItem>(list, open.Count, (item, index) => item.Show(open[index], Take, LookAt));
                break;
            case SubPanel.MyWanted when bounties.myWantedItemList is { } own:
                ShowNull(own.Count, "MyWantedItem_Null");
                ShowRows<MyWantedItem>(list, own.Count, (item, index) => item.Show(own[index], LookAt));
                break;
            case SubPanel.MyReward when bounties.myRewardItemList is { } hunts:
                ShowNull(hunts.Count, "MyReawrdItem_Null");
                ShowRows<MyRewardItem>(list, hunts.Count, (item, index) => item.Show(hunts[index], LookAt, ChatModule.OpenChatForPrivate));
                break;
        }
    }

    private void ShowNull(int count, string key)
    {
        Need("Text_Null").Active = count == 0;
        Need<Text>("Text_Null").Content = TextManager.GetUIString(key);
    }

    private void Take(WantedItemData order)
    {
        if (ObjectManager.mRole?.Get<Bounties>().dayChaseNum >= Bounties.Term("WantedMaxTime"))
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("WantedPanel_TimesMax"));
        else
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("WantedPanel_MsgBox_ConfirmTitle"),
                UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_MsgBox_ConfirmContent"),
                    Text.Escape(order.targetName), order.award),
                PromptType.Style.CANCEL_OK, _ => Bounties.OnLogicWantedGetTask(order.uID), owner: this);
    }

    private static void LookAt(string name) => ThirdRolePanel.Show(name);
}

/// <summary>An order of somebody else.</summary>
[Layout("WantedPanel/WantedItem")]
public sealed class WantedItem : SubPanelLogic
{
    public void Show(WantedItemData order, Action<WantedItemData> take, Action<string> lookAt)
    {
        Open();
        BindText("Name", Text.Escape(order.targetName));
        BindText("Award", $"{order.award:N0}");
        BindTextFormat(Need<Text>("Publisher"), "WantedPanel_Publisher", Text.Escape(order.pulisherName));
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(order.targetJob, order.sex);
        var button = Need<Button>("TakeBtn");
        button.Usable = order.localState == 1;
        Need<Text>("TakeBtn/GetText").Content = TextManager.GetUIString(order.localState == 1 ? "WantedPanel_Get" : "WantedPanel_Get1");
        CountDown.Start(Need<Text>("Time"), Math.Max(0, order.GetRemainTime()),
            static left => WantedPanel.TimeLeft(left), () => button.Usable = false);
        BindButton(button, () => take(order), isClear: true);
        BindButton(Node.GetComponent<Button>(), () => lookAt(order.targetName), isClear: true);
    }
}

/// <summary>An order of the player's: he can raise the price, and fetch what nobody has earned.</summary>
[Layout("WantedPanel/MyWantedItem")]
public sealed class MyWantedItem : SubPanelLogic
{
    private const int Runs = 1;
    private const int IsDone = 2;
    private const int HasExpired = 3;

    public void Show(MyWantedItemData order, Action<string> lookAt)
    {
        Open();
        BindText("Name", Text.Escape(order.targetName));
        BindText("Award/Num", $"{order.awardNum:N0}", isPath: true);
        BindText("Accept/Num", $"{order.receiveNum}", isPath: true);
        Need<UISprite>("hero01").spriteName = UtilTools.GetSpriteName(order.job, order.sex);
        BindButton(Node.GetComponent<Button>(), () => lookAt(order.targetName), isClear: true);
        ShowState(order);
    }

    private void ShowState(MyWantedItemData order)
    {
        CountDown.Stop(Need<Text>("Time"));
        long left = order.GetRemainTime();
        var (time, label) = order.state switch
        {
            IsDone => ("MyWantedItem_Time_Complete", "MyWantedItem_Button_Complete"),
            Runs when left > 0 => ("", "MyWantedItem_Button_Add"),
            Runs or HasExpired => ("MyWantedItem_Time_OutTime", "MyWantedItem_Button_OutTime"),
            _ => throw new ArgumentOutOfRangeException(nameof(order), $"Wrong MyWanted Task State {order.state}"),
        };
        Need<Text>("Button/ButtonText").Content = TextManager.GetUIString(label);
        if (time.Length > 0)
            Need<Text>("Time").Content = TextManager.GetUIString(time);
        else
            CountDown.Start(Need<Text>("Time"), left, static seconds => WantedPanel.TimeLeft(seconds), () => ShowState(order));
        BindButton(Need<Button>("Button"), () =>
        {
            if (time.Length > 0)
                Bounties.OnLogicWantedGetReward(order.uID);
            else
                Raise(order.uID);
        }, isClear: true, coolTime: 0.8f);
    }

    private static void Raise(string id)
    {
        int least = Bounties.Term("MinAddReward");
        if (ObjectManager.mRole?.Get<Purse>() is not { } purse
            || !purse.HaveEnoughMoney(CapitalType.CAPITAL_Gold, least, jumpTo: true, showTip: true))
            return;
        int gold = (int)Math.Min(int.MaxValue, purse.moneyData.MGold);
        SystemInputPrompt.ShowIntInput(TextManager.GetUIString("MyWantedItem_AddPanel_Title"),
            UtilTools.FormatWith(TextManager.GetUIString("MyWantedItem_AddPanel_Content"), least, $"{gold:N0}"),
            okCallback: sum =>
            {
                if (purse.HaveEnoughMoney(CapitalType.CAPITAL_Gold, sum, jumpTo: true, showTip: true))
                    Bounties.OnLogicWantedAddReward(id, sum);
            }, minNum: least, maxNum: gold);
    }
}

/// <summary>An order for which the player hunts.</summary>
[Layout("WantedPanel/MyRewardItem")]
public sealed class MyRewardItem : SubPanelLogic
{
    public void Show(MyRewardItemData hunt, Action<string> lookAt, Action<string> talk)
    {
        Open();
        BindText("Name", Text.Escape(hunt.targetName));
        BindText("Award", $"{hunt.award:N0}");
        BindTextFormat(Need<Text>("Publisher"), "WantedPanel_Publisher", Text.Escape(hunt.publisherName));
        BindTextFormat(Need<Text>("Hunters"), "WantedPanel_Hunters", hunt.reciveNum);
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(Math.Clamp(hunt.targetJob, 1, 3), hunt.targetSex);
        CountDown.Start(Need<Text>("Time"), Math.Max(0, hunt.GetRemainTime()), static left => WantedPanel.TimeLeft(left));
        BindButton(Need<Button>("TalkBtn"), () => talk(hunt.publisherName), isClear: true);
        BindButton(Need<Button>("GiveUpBtn"), () => Bounties.OnLogicWantedGiveUpTask(hunt.uid), isClear: true, coolTime: 0.8f);
        BindButton(Node.GetComponent<Button>(), () => lookAt(hunt.targetName), isClear: true);
    }
}
