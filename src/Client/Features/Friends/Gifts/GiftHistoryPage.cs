/*
 * Shows the gifts received or sent, with the player's flower totals above them. OnRole attaches
 * the listeners and starts on the received gifts; a click on a tab or a change in either history
 * leads to ShowGifts, which copies the chosen history in reverse and draws its rows. While open,
 * the page also marks new gifts as seen. A row's button leads on to the page for sending a gift to
 * the same person.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Gifts from friends and to friends, the latest first.</summary>
[Page(typeof(FriendPanel), FriendPanel.Overlay.History, IsBox = true, NodePath = "Over/GiftHistory")]
public sealed class GiftHistoryPage : Page
{
    private GiftHistoryType _kind = GiftHistoryType.receive;
    /// <summary>
    /// Replaced along with the row count, since the row callback reads it by index.
    /// </summary>
    private GiftHistoryRecordItem[] _gifts = [];

    public enum GiftHistoryType
    {
        none = 0,
        send = 1,
        receive = 2,
    }

    protected override void OnInit()
    {
        BindButton("CloseGiftHistory", Hide);
        BindButton(Need<Button>("BG"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("SelecteReceive"), () => SelectedGiftHistoryType(GiftHistoryType.receive));
        BindButton(Need<Button>("SelecteSend"), () => SelectedGiftHistoryType(GiftHistoryType.send));
        CreateRowPool<GiftHistoryRow>(Need("GiftHistoryItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var gifts = role.Get<Gifts>();
        gifts.receiveGiftHistory.OnRecordChange.Add(this, OnGift);
        gifts.sendGiftHistory.OnRecordChange.Add(this, OnGift);
        gifts.UnseenChanged.Add(this, MarkSeen);
        role.Changes(ObjPropDefine.PropSumFlower).Add(this, OnFlowers);
        role.Changes(ObjPropDefine.PropWeekFlower).Add(this, OnFlowers);
        Need<UISprite>("myIcon").spriteName = UtilTools.GetSpriteName(role.job, role.sex);
        Need<Text>("MyName").Content = Text.Escape(role.Name);
        ShowFlowers(role);
        SelectedGiftHistoryType(GiftHistoryType.receive);
        // Gifts that came before the listener was added raise nothing, so they are marked here.
        MarkSeen(gifts);
    }

    /// <summary>New gifts count as seen while this page is open.</summary>
    private void MarkSeen(Gifts gifts)
    {
        // Gifts.MarkSeen raises UnseenChanged, which leads back here. The second round ends at
        // once, because the stored number then equals sumFlower.
        if (IsOpened)
            gifts.MarkSeen();
    }

    private void SelectedGiftHistoryType(GiftHistoryType kind)
    {
        // Both the tab buttons and ShowGifts depend on the kind, so it is set first. The list is
        // cleared before it is filled from the other history.
        _kind = kind;
        Need<Button>("SelecteReceive").IsChosen = kind == GiftHistoryType.receive;
        Need<Button>("SelecteSend").IsChosen = kind == GiftHistoryType.send;
        LoopScrollManager.Clear(Need<RecyclingList>("GiftHistoryScroll"));
        ShowGifts();
    }

    private void OnGift(GiftHistoryRecordData gifts)
    {
        if (IsOpened)
            ShowGifts();
    }

    /// <summary>
    /// The listener is handed the general object type. It is registered on the role's own
    /// properties, so the cast holds.
    /// </summary>
    private void OnFlowers(CGameObject role) => ShowFlowers((CRoleObject)role);

    private void ShowFlowers(CRoleObject role)
    {
        Need<Text>("MySumFlowerCount").Content = $"{role.IntOf(ObjPropDefine.PropSumFlower, 0)}";
        Need<Text>("MyWeekFlowerCount").Content = $"{role.IntOf(ObjPropDefine.PropWeekFlower, 0)}";
    }

    private void ShowGifts()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var gifts = role.Get<Gifts>();
        // Called as a static method because Reverse on a List would pick the one that works in
        // place and returns nothing. Rows A, B, C become C, B, A.
        _gifts = [
            .. Enumerable.Reverse((_kind == GiftHistoryType.receive ? gifts.receiveGiftHistory : gifts.sendGiftHistory).GetListData())];
        Need("GiftHistory_Null").Active = _gifts.Length == 0;
        ShowRows<GiftHistoryRow>(Need<RecyclingList>("GiftHistoryScroll"), _gifts.Length, (row, index) => row.Show(_gifts[index], _kind));
    }
}

[Layout("GiftHistoryPage/Window/Panel/GiftHistoryScroll/GiftHistoryItem")]
public sealed class GiftHistoryRow : SubPanelLogic
{
    public void Show(GiftHistoryRecordItem gift, GiftHistoryPage.GiftHistoryType kind)
    {
        Open();
        // The receiver's sex decides between wine and flowers: the player's own for a received
        // gift, the friend's for a sent one. A man with sex 1 who gets 5 from a woman reads the
        // wine text with 5.
        bool isReceived = kind == GiftHistoryPage.GiftHistoryType.receive,
            isForMan = (isReceived ? ObjectManager.mRole?.sex : gift.sex) == 1;
        string amount = UtilTools.FormatWith(
            TextManager.GetUIString(isForMan ? "FriendPanel_Title_WineCount" : "FriendPanel_Title_FlowerCount"), gift.count);
        string name = gift.name;
        Need<UISprite>("HeadIcon").spriteName = UtilTools.GetSpriteName(gift.job, gift.sex);
        BindTextFormat(Need<Text>("Desc"),
            isReceived ? "FriendPanel_Title_ReceiveGiftDesc" : "FriendPanel_Title_SendGiftDesc", Text.Escape(name), amount);
        BindText("GoOnBtn/Text", isReceived ? "FriendPanel_Title_ReceiveGiftBtn" : "FriendPanel_Title_SendGiftBtn");
        BindButton(Need<Button>("GoOnBtn"), () =>
        {
            // Looked up by name on the click, since a history outlives a friendship. Someone who
            // is no longer a friend gets a notice instead of the gift page.
            if (ObjectManager.mRole?.Get<Friendships>().friendRecord.GetValue(name) is { } friend)
                FriendPanel.SendGift(friend);
            else
                SystemText.ShowMsgTips(TextManager.GetString("sys_partner_002"));
        });
    }
}
