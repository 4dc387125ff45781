/*
 * Lists the blessings of one tab and lets the player take or send them singly or all at once.
 * OnRole attaches the listeners, fills the head of the panel and picks the first tab; every later
 * change of a record leads through ShowBlessings, which rebuilds the list and its rows. Taking
 * sends a command at once, while a single blessing to send goes through BlessPanel first. Daily
 * limits are checked on the click, not while drawing.
 */
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The blessings to take or to send.</summary>
public sealed class BlessListPanel : PanelLogic
{
    private Tab _tab;
    /// <summary>
    /// A snapshot of the current tab's record. The row callback indexes into it, so it is replaced
    /// together with the row count in ShowBlessings.
    /// </summary>
    private List<BlessingRecordItem> _blessings = [];

    public enum Tab
    {
        GetBless = 0,
        SendBelss = 1,
    }

    /// <summary>
    /// Bears the name of its type, so "Gifts." reaches the static members of the class as well.
    /// Null while there is no role, which the methods here check first.
    /// </summary>
    private static Gifts? Gifts => ObjectManager.mRole?.Get<Gifts>();

    private RecyclingList List => Need<RecyclingList>("Scroll View");

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        CreateRowPool<BlessRow>(Need("BlessItem"));
        BindButton(Need<Button>("BtnGetList"), () => OnClickTab(Tab.GetBless));
        BindButton(Need<Button>("BtnSendList"), () => OnClickTab(Tab.SendBelss));
        BindButton(Need<Button>("BtnOneKey"), OnClickOneKeyBtn);
    }

    protected override void OnRole(CRoleObject role)
    {
        var gifts = role.Get<Gifts>();
        gifts.sendBlessingRecordData.Changed.Add(this, OnBlessing);
        gifts.getbeBlessingRecordData.Changed.Add(this, OnBlessing);
        // Both counters redraw the same two texts. The listeners hear of later changes, hence the
        // direct calls of ShowLevel and ShowTimes below.
        role.Changes(ObjPropDefine.SendBlessingTimes).Add(this, _ => ShowTimes());
        role.Changes(ObjPropDefine.GetBlessingTimes).Add(this, _ => ShowTimes());
        Need<UISprite>("HeadIcon/headBg/icon").spriteName = UtilTools.GetSpriteName(role.job, role.sex);
        role.Changes(ObjPropDefine.PropLevel).Add(this, _ => ShowLevel(role));
        ShowLevel(role);
        Need<Text>("Root/Content/Up/Name").Content = Text.Escape(role.Name);
        ShowTimes();
        // The sending tab comes first just when it has rows and the other has none: 2 to send and
        // 0 to take opens it, but 2 and 1, or 0 and 0, open the taking tab.
        OnClickTab(gifts.sendBlessingRecordData.Count > 0 && gifts.getbeBlessingRecordData.Count == 0 ? Tab.SendBelss : Tab.GetBless);
    }

    private void ShowLevel(CRoleObject role) => Need<Text>("HeadIcon/Badge/Level").Content = $"{role.mLevel}";

    private void OnBlessing(RecordChange<string, BlessingRecordItem> news) => ShowBlessings();

    private void ShowTimes()
    {
        if (Gifts is not { } gifts)
            return;
        BindTextFormat(Need<Text>("SendBless/value"), "GuildFightTimesFormat", gifts.SentBlessings, Gifts.MaxSentBlessings);
        BindTextFormat(Need<Text>("GetBless/value"), "GuildFightTimesFormat", gifts.TakenBlessings, Gifts.MaxTakenBlessings);
    }

    private void OnClickTab(Tab tab)
    {
        // Set before ShowBlessings, which chooses the record by it.
        _tab = tab;
        Need<Button>("BtnGetList").IsChosen = tab == Tab.GetBless;
        Need<Button>("BtnSendList").IsChosen = tab == Tab.SendBelss;
        BindText("BtnOneKey/Text", tab == Tab.GetBless ? "OneKeyGetAward" : "OneKeySendBless");
        LoopScrollManager.Clear(List);
        ShowBlessings();
    }

    private void ShowBlessings()
    {
        if (Gifts is not { } gifts)
            return;
        // The cast gives both branches a common type; without it the two sibling record classes
        // have none and the expression doesn't compile.
        _blessings = [.. (_tab == Tab.GetBless
            ? (BlessingRecordData)gifts.getbeBlessingRecordData
            : gifts.sendBlessingRecordData).GetAllData().Values];
        Need("EmptyGo").Active = _blessings.Count == 0;
        BindText("EmptyGo", _tab == Tab.GetBless ? "BlessList_NoneToGet" : "BlessList_NoneToSend");
        Need<Button>("BtnOneKey").Usable = _blessings.Count > 0;
        ShowRows<BlessRow>(List, _blessings.Count, (row, index) => row.Show(_blessings[index], _tab));
    }

    private void OnClickOneKeyBtn()
    {
        // The tab is tested before the limit because MayBless and MayTakeBlessing show a notice
        // when they refuse. The other way round, a click on one tab could complain about the limit
        // of the other. An empty list needs no check, as ShowBlessings makes the button unusable
        // then.
        if (_tab == Tab.SendBelss && Gifts?.MayBless() == true)
            Gifts.OnLogicSendBless(Friends.Gifts.AllBlessings);
        else if (_tab == Tab.GetBless && Gifts?.MayTakeBlessing() == true)
            Gifts.OnLogicGetBless(Friends.Gifts.AllBlessings);
    }
}

/// <summary>A blessing for a milestone in level or power.</summary>
[Layout("BlessListPanel/Root/Content/Down/Scroll View/BlessItem")]
public sealed class BlessRow : SubPanelLogic
{
    public void Show(BlessingRecordItem blessing, BlessListPanel.Tab tab)
    {
        Open();
        bool isReceived = tab == BlessListPanel.Tab.GetBless;
        Need<UISprite>("HeadIcon/headBg/icon").spriteName = UtilTools.GetSpriteName(blessing.Job, blessing.Sex);
        BindText("BtnFunc/Text", isReceived ? "MailPanel_BtnGet" : "PrincessWishPanel_MainButtonText");
        // Null if there is no template for this type and value. The row is still shown then, with
        // no award count passed to the text.
        var award = blessing.Award;
        BindTextFormat(Need<Text>("Content"), isReceived ? "BlessListGetStr" : "BlessListSendStr",
            Text.Escape(blessing.Name), blessing.Milestone, isReceived ? award?.getAwardCount : award?.sendAwardCount, blessing.BlessValue);
        BindButton(Need<Button>("BtnFunc"), () =>
        {
            if (ObjectManager.mRole?.Get<Gifts>() is not { } gifts)
                return;
            // The index is looked up on the click because it shifts as rows go: a blessing drawn
            // at 2 is at 1 once an earlier one is taken. For a blessing that is gone GetDataIndex
            // gives the count, never -1, which would mean all blessings.
            if (isReceived && gifts.MayTakeBlessing())
                Gifts.OnLogicGetBless(gifts.getbeBlessingRecordData.GetDataIndex(blessing));
            else if (!isReceived && gifts.MayBless())
                UIManager.CreatePanel<BlessPanel>(window => window.Bless(blessing));
        });
    }
}
