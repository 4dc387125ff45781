/*
 * Lets the player choose one close friend and spend one token to ask for an oath. Show sets the
 * sex to list and must run first, because ShowFriends and ShowToken do nothing while _curSex is 0.
 * After that, changes in the friend record redraw the list or close the panel, and changes in the
 * package redraw the token. _targetUid holds the choice that the rows, the name under Target and
 * the request share.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Asks a close friend for an oath, which takes a token.</summary>
public sealed class RequestSwornPanel : PanelLogic
{
    /// <summary>The lowest friendship level for an oath.</summary>
    private const int MinFriendshipLevel = 15;

    // The tokens for an oath between two of the same sex, and between a man and a woman.
    private const string ItemID1 = "Item8590001";
    private const string ItemID2 = "Item8590002";

    private int _curSex;
    private string _targetUid = "";
    private FriendRecordItem[] _friendList = [];
    private NormalItem? _normalItem;

    /// <summary>
    /// Without a role the comparison is null against a number, so it is false and the token is
    /// ItemID2.
    /// </summary>
    private bool IsSameSex => ObjectManager.mRole?.sex == _curSex;

    private string Token => IsSameSex ? ItemID1 : ItemID2;

    private RecyclingList List => Need<RecyclingList>("ScrollView");

    /// <param name="sex">The sex of the friends in the list.</param>
    [OpenWith]
    public void Show(int sex)
    {
        _curSex = sex;
        string kind = TextManager.GetUIString(IsSameSex ? "SwornForMan" : "SwornForWomen");
        BindTextFormat(Need<Text>("TextTitle"), "RequestSwornPanel_SwornDesc", kind);
        BindTextFormat(Need<Text>("TopTitle"), "RequestSwornPanel_Request", kind);
        BindTextFormat(Need<Text>("Text_Des"), "RequestSwornPanel_Des",
            TextManager.GetUIString(IsSameSex ? "SwornItem_TaoYuanL" : "SwornItem_TaoHuaJie"));
        LoopScrollManager.Clear(List);
        ShowFriends();
        ShowToken();
    }

    protected override void OnInit()
    {
        CreateRowPool<FriendItem>(Need("Friend"));
        BindText("Text_Null", "RequestSwornPanel_Null");
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("All/Button"), Confirm, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Friendships>().friendRecord.FriendRecordchange.Add(this, friends =>
        {
            if (friends.GetAllData().Values.Any(friend => friend.id == _targetUid && friend.relation == 1))
                HideSelf(); // the oath is sworn
            else
                ShowFriends();
        });
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowToken());
    }

    /// <summary>
    /// ShowToken hands the same field to ShowPrice by reference, so the one item made there is
    /// given back here.
    /// </summary>
    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _normalItem);

    /// <summary>The first friend is chosen by default.</summary>
    private void ShowFriends()
    {
        if (_curSex == 0 || ObjectManager.mRole is not { } role)
            return;
        // Level 15 is enough and 14 is not; friends with relation 1 are already sworn and drop
        // out.
        _friendList = [.. role.Get<Friendships>().friendRecord.GetAllData().Values
            .Where(friend => friend.sex == _curSex && friend.relation != 1 && friend.intimacyLevel >= MinFriendshipLevel)];
        Need("Text_Null").Active = _friendList.Length == 0;
        // Keeps the choice while that friend is still listed, else takes the first, or nobody if
        // the list is empty. This comes before ShowRows because Fill marks the row by _targetUid.
        if (!Array.Exists(_friendList, friend => friend.id == _targetUid))
            _targetUid = _friendList.FirstOrDefault()?.id ?? "";
        ShowRows<FriendItem>(List, _friendList.Length, Fill);
        ShowTarget();
    }

    private void Fill(FriendItem row, int index)
    {
        FriendRecordItem friend = _friendList[index];
        row.Show(friend.Card);
        row.Node.FindChild("IntimacyLevel")!.GetComponent<Text>()!.Content = $"{friend.intimacyLevel}";
        row.Mark(friend.id == _targetUid);
        BindButton(row.Node.GetComponent<Button>(), () =>
        {
            // The handler holds the friend and not the index, so a replaced _friendList can't turn
            // the click into another choice.
            _targetUid = friend.id;
            LoopScrollManager.RefreshData(List);
            ShowTarget();
        }, ButtonAniType.none);
    }

    private void ShowTarget() =>
        Need<Text>("Target/Text_Name").Content = Text.Escape(Array.Find(_friendList, friend => friend.id == _targetUid)?.name ?? "");

    private void ShowToken()
    {
        if (_curSex != 0)
            NormalItem.ShowPrice(ref _normalItem, Need("ConsumeItem"), Token, 1);
    }

    private void Confirm()
    {
        // RequestOath is both called on success and passed to HaveEnoughItem as a callback for
        // when the tokens are not there yet.
        if (_targetUid.Length == 0)
            ShowFailureText("SwornPanel_NoFirendsTip2");
        else if (ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(Token, 1, jumpTo: true, RequestOath) == true)
            RequestOath();
    }

    private void RequestOath()
    {
        // Checked again because, when run as a callback, ShowFriends may have emptied the choice
        // since Confirm.
        if (_targetUid.Length > 0)
            Friendships.OnLogicRequestSworn(_targetUid);
    }
}
