/*
 * Lists the sworn friends of one sex, with a free slot at the end while another is allowed. Choose
 * sets the tab, Sex follows from it, and ShowFriends rebuilds _friendDatas and the rows; a change
 * in the friend record does the same while the page is open. A free slot opens RequestSwornPanel
 * for that sex, and a taken row gets a menu to end the oath, give a title or send a gift. CallAll
 * ignores the tab and looks at sworn friends of either sex.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The sworn friends of one kind, and a free slot if the player can have another.</summary>
[Page(typeof(FriendModule), FriendPanel.FriendPanelTab.sworn, "FriendPanel_Sworn")]
public sealed class SubSwornPanel : Page
{
    private FriendRecordItem[] _friendDatas = [];

    /// <summary>An oath between two of the same sex, or between a man and a woman.</summary>
    public enum TabT
    {
        JieYi = 0,
        JieYuan = 1,
    }

    private TabT _tabT;

    /// <summary>The sex of sworn friends of this kind: 1 male, 2 female.</summary>
    private int Sex => ObjectManager.mRole?.sex is var own && _tabT == TabT.JieYi ? own ?? 1 : own == 1 ? 2 : 1;

    private RecyclingList List => Need<RecyclingList>("SwornList");

    /// <summary>
    /// Null without a role, so callers either check the role first, as ShowFriends does, or handle
    /// null, as CallAll does.
    /// </summary>
    private static FriendRecordData? Friends => ObjectManager.mRole?.Get<Friendships>().friendRecord;

    protected override void OnInit()
    {
        CreateRowPool<SwornRow>(Need("SwornFriendItem"));
        BindButton(Need<Button>("swornForMan"), () => Choose(TabT.JieYi), soundIndex: TabSound);
        BindButton(Need<Button>("swornForWomen"), () => Choose(TabT.JieYuan), soundIndex: TabSound);
        BindButton(Need<Button>("OneKeyHelper"), CallAll);
        BindButton(Need<Button>("BtnMAHelp"), static () =>
            UIManager.CreatePanel<SystemTips>(true,
                TextManager.GetUIString("SwornPanel_HelperTitle"), TextManager.GetUIString("SwornPanel_HelperContent")));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Friendships>().friendRecord.FriendRecordchange.Add(this, OnChange);
        // Goes through Choose so that the buttons, the list and _tabT agree from the start; the
        // tab chosen last is kept.
        Choose(_tabT);
    }

    private void OnChange(FriendBaseRecordData friends)
    {
        if (IsOpened)
            ShowFriends();
    }

    private void Choose(TabT tab)
    {
        _tabT = tab;
        Need<Button>("swornForMan").IsChosen = tab == TabT.JieYi;
        Need<Button>("swornForWomen").IsChosen = tab == TabT.JieYuan;
        LoopScrollManager.Clear(List);
        ShowFriends();
    }

    private void ShowFriends()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // For a player of sex 1, JieYi gives 1 and JieYuan gives 2. The value is read once, so the
        // filter and the invitation from the free slot use the same sex. Without VIP data the
        // limit is 0.
        int sex = Sex, max = TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("vip_friend_sworn_num", role.VipLevel) ?? 0;
        _friendDatas = [.. Friends!.GetAllData().Values.Where(friend => friend.relation == 1 && friend.sex == sex)];
        // One row more than there are friends makes the free slot. With a limit of 3, two friends
        // give three rows and three friends also give three. With no friends there is one slot
        // even if the limit is 0.
        int count = _friendDatas.Length == 0 || _friendDatas.Length < max ? _friendDatas.Length + 1 : _friendDatas.Length;
        ShowRows<SwornRow>(List, count, (row, index) =>
        {
            if (index < _friendDatas.Length)
                row.Show(_friendDatas[index]);
            else
                row.ShowFreeSlot(_tabT, () => UIManager.CreatePanel<RequestSwornPanel>(window => window.Show(sex)));
        });
    }

    private static void CallAll()
    {
        FriendRecordItem[] sworn = [.. Friends?.GetAllData().Values.Where(static friend => friend.relation == 1) ?? []];
        // One sworn friend who is online and whose sowrnAisTime is not later than the current tick
        // is enough to send the call.
        if (sworn.Length == 0)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("SwornPanel_NoFirendsTip"));
        else if (!Array.Exists(sworn, static friend => friend.online == 1 && friend.sowrnAisTime <= UtilTools.tick))
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("SwornPanel_FriendInCD"));
        else
            Friendships.OnClientFindHelper();
    }
}

/// <summary>A sworn friend, or a free slot.</summary>
[Layout("SubSwornPanel/Panel/List/SwornList/SwornFriendItem")]
public sealed class SwornRow : SubPanelLogic
{
    public void Show(FriendRecordItem friend)
    {
        SetTaken(isTaken: true);
        // Rows are pooled and filled again for other friends, so the component is added once and
        // then reused.
        var person = Need("ActiveGo").GetOrAddComponent<FriendItem>();
        person.ShowSworn(friend);
        // Ending the oath and giving a title go by the friend's name, whereas RequestSwornPanel
        // asks by id. The oath ends only from the callback of the message box.
        person.SetMenu(friend.Card, () =>
        [
            new(TextManager.GetUIString("SwornAbort"), () => SystemPrompt.ShowMsgBox(
                TextManager.GetUIString("SwornAbort"),
                UtilTools.FormatWith(TextManager.GetUIString("SwornAbort_Content"), Text.Escape(friend.name)),
                PromptType.Style.CANCEL_OK, _ => Friendships.OnLogicRemoveSworn(friend.name))),
            new(TextManager.GetUIString("SwornAppellation"),
                () => UIManager.CreatePanel<SwornAppellation>(window => window.Show(friend.name))),
            new(TextManager.GetUIString("FriendPanel_Title_Gift"), () => FriendPanel.SendGift(friend)),
        ]);
    }

    public void ShowFreeSlot(SubSwornPanel.TabT kind, Action invite)
    {
        SetTaken(isTaken: false);
        BindTextFormat(Need<Text>("Desc/Text"), "FriendPanel_SelectFriendSworn",
            TextManager.GetUIString(kind == SubSwornPanel.TabT.JieYi ? "SwornForMan" : "SwornForWomen"));
        // The add button and the whole empty area start the same invitation.
        BindButton(Need<Button>("BtnAdd"), invite);
        BindButton(Need<Button>("UnActiveGo"), invite, ButtonAniType.none);
    }

    /// <summary>
    /// Sets both halves each time, because a pooled row may have shown the other state before.
    /// </summary>
    private void SetTaken(bool isTaken)
    {
        Open();
        Need("ActiveGo").Active = isTaken;
        Need("UnActiveGo").Active = !isTaken;
    }
}
