/*
 * Offers a friend three gifts and sends the chosen one. Show must come first: it keeps the friend,
 * loads the gift list for the friend's sex and chooses the first slot. Changes in the friend table
 * refresh the flower counts, and changes in the bag redraw the slots, so the page stays current
 * between gifts. ConfirmSend checks the bag and passes the friend's id and a gift number to
 * Friendships.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Sends a friend one of three gifts from the bag. The page stays open for the next one.</summary>
[Page(typeof(FriendPanel), FriendPanel.Overlay.Gift, IsBox = true, NodePath = "Over/SendGift")]
public sealed class SendGiftPage : Page
{
    private const int GiftCount = 3;

    private FriendRecordItem? _friend;
    private string[] _gifts = [];
    /// <summary>
    /// Counts from 0 and is an index into _gifts; the server's gift number is worked out from it in
    /// ConfirmSend.
    /// </summary>
    private int _chosen;

    private bool IsForMan => _friend?.sex == 1;

    public void Show(FriendRecordItem friend)
    {
        // Set before the list is read, because IsForMan looks at the friend.
        _friend = friend;
        _gifts = (GameConfigManager.GetStrVal(IsForMan ? "Gift_Man" : "Gift_Woman") ?? "").Split(',');
        Need<UISprite>("sendIcon").spriteName = UtilTools.GetSpriteName(friend.job, friend.sex);
        Need<Text>("ReceiverName").Content = Text.Escape(friend.name);
        Need<Text>("ReceiverGuildName").Content = TextManager.GetUIString("SystemBtnList_BelongGuild")
            + (friend.guildname.Length > 0 ? Text.Escape(friend.guildname) : TextManager.GetUIString("FriendPanel_NoGuild"));
        ShowFlowers();
        // Drops the choice made for the previous friend and draws the slots.
        Choose(0);
    }

    protected override void OnInit()
    {
        BindButton("CloseSendGift", Hide);
        BindButton(Need<Button>("BG"), Hide, ButtonAniType.none);
        // The page stays open after a gift, so the cool time is what holds back a quick second
        // press.
        BindButton(Need<Button>("SendGiftBtn"), ConfirmSend, coolTime: 0.5f);
        for (int i = 0; i < GiftCount; i++)
        {
            // A copy for each button. The loop variable is shared by all the lambdas and would be
            // 3 by the time of a click.
            int gift = i;
            BindButton(Need<Button>($"G{i + 1}"), () => Choose(gift));
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Friendships>().friendRecord.FriendRecordchange.Add(this, OnFriend);
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnBag);
    }

    private void OnFriend(FriendBaseRecordData friends)
    {
        // The friend is found again by id, and the newer item replaces the kept one. If the friend
        // is no longer in the table, the old item stays.
        if (IsOpened && _friend is { } friend && friends.GetAllData().Values.FirstOrDefault(item => item.id == friend.id) is { } updated)
        {
            _friend = updated;
            ShowFlowers();
        }
    }

    private void OnBag(BagChange news)
    {
        // The bag changes when a gift leaves it, so the counts are redrawn while the chosen slot
        // stays as it is.
        if (IsOpened)
            ShowGifts();
    }

    private void ShowFlowers()
    {
        Need<Text>("SumFlowerCount").Content = $"{_friend?.sumFlower}";
        Need<Text>("WeekFlowerCount").Content = $"{_friend?.weekFlower}";
    }

    private void Choose(int gift)
    {
        _chosen = gift;
        ShowGifts();
    }

    private void ShowGifts()
    {
        for (int i = 0; i < GiftCount; i++)
        {
            // A list shorter than three gives "" for the remaining slots, so drawing them doesn't
            // fail: "a,b" leaves the third without an item.
            string itemId = _gifts.ElementAtOrDefault(i) ?? "";
            var slot = Need<Button>($"G{i + 1}");
            int count = ObjectManager.mRole?.Get<Bag>().GetItemCountByItemId(itemId) ?? 0;
            slot.IsChosen = i == _chosen;
            BindImage(slot.Node.FindChild("Picture")!.GetComponent<Image>(), UtilsProp.GetItemIconPath(itemId));
            slot.Node.FindChild("Name")!.GetComponent<Text>()!.Content = UtilTools.GetItemColorNameById(itemId);
            slot.Node.FindChild("Count")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
                TextManager.GetUIString("FriendPanel_GiftCount"), count);
        }
    }

    /// <summary>If the bag has none of the chosen gift, the player is shown how to get one.</summary>
    private void ConfirmSend()
    {
        // The gift number runs from 1 to 3 for men and from 4 to 6 for women: the third slot has
        // _chosen 2, which gives 3 or 6. The configured order of the gifts therefore has to match
        // these numbers.
        if (_friend is { id.Length: > 0 } friend
            && ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(_gifts[_chosen], 1, jumpTo: true) == true)
            Friendships.SendGift(friend.id, _chosen + (IsForMan ? 1 : 4));
    }
}
