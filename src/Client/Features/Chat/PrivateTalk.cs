/*
 * Shows whom the player can talk to in private: recent conversations in a recycling list, friends
 * in a plain one. ChatPanel calls Init once with the action that opens a conversation, Refresh
 * when the contacts appear, and Close at the end. Rows come from two pools that Init creates, so
 * nothing can be shown before it. Paint redraws only the conversations, while Refresh rebuilds the
 * friends too.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>The contacts for private conversations: players who whispered recently, and friends.</summary>
[Layout("ChatPanel/PrivateTalkView")]
public sealed class PrivateTalk : UIBase
{
    private const string LatestPool = PoolManagerUtils.PoolKey.Prefab_LatestTalkItem;
    private const string FriendsPool = PoolManagerUtils.PoolKey.Prefab_MyFriendTalkItem;

    private readonly List<FriendTalkItem> _friends = [];
    private Action<string> _openConversation = null!;
    /// <summary>
    /// While true, rows show a delete button in place of the time.
    /// </summary>
    private bool _isClearing;

    public void Init(Action<string> openConversation)
    {
        _openConversation = openConversation;
        UIManager.CreateUIPrefabPool<LatestTalkItem>(LatestPool, Need("SelectItem"));
        UIManager.CreateUIPrefabPool<FriendTalkItem>(FriendsPool, Need("FriendItem"));
        BindButton("BtnClean", () => SetClearing(true));
        BindButton("BtnComplete", () => SetClearing(false));
        BindButton("SearchPlayerBtn", () => Search(Need<InputField>("SearchPlayer").Text));
        Need<InputField>("SearchPlayer").Submitted.Add(this, Search);
        // Only whispers concern this view. The repaint leads to Paint, so the rows of friends
        // aren't rebuilt for each line.
        ChatModule.LineAdded.Add(this, line =>
        {
            if (line.type == ChatType.Private)
                Repaint();
        });
    }

    public void Refresh()
    {
        Paint();
        // The old rows go back to the pool first; otherwise each refresh would add the friends
        // once more.
        PoolManagerUtils.ClearPoolList(FriendsPool, _friends);
        foreach (FriendRecordItem friend in ObjectManager.mRole?.Get<Friendships>().friendRecord.GetAllFriendList() ?? [])
            AddFriend(friend);
        // Counts the rows that were created, so the hint also appears if the pool gave none.
        Need("NoFriend").Active = _friends.Count == 0;
    }

    /// <summary>Updates the recent conversations, but not the friends.</summary>
    public override void Paint()
    {
        // One line per player who wrote, the one with the latest time: lines of Quill at 10 and 20
        // give a single row with the second. The player's own lines don't count, so a conversation
        // without any answer isn't listed.
        List<ChatInfo> conversations = GetLatestTalksList();
        LoopScrollManager.Show<LatestTalkItem>(Need<RecyclingList>("LatestTalk"), conversations.Count, LatestPool,
            (row, index) => row.Show(conversations[index], _isClearing, _openConversation));
        // Deleting is offered only if there is something to delete. The button to finish stays for
        // the whole mode, even once the last row is gone.
        Need("BtnClean").Active = !_isClearing && conversations.Count > 0;
        Need("BtnComplete").Active = _isClearing;
        Need("NoTalk").Active = conversations.Count == 0;
    }

    public void Close()
    {
        // The rows are given back before their pools are destroyed.
        LoopScrollManager.Clear(Need<RecyclingList>("LatestTalk"));
        PoolManagerUtils.ClearPoolList(FriendsPool, _friends);
        UIManager.DestroyPrefabPool(LatestPool);
        UIManager.DestroyPrefabPool(FriendsPool);
    }

    /// <summary>The last line of each player who has written.</summary>
    public static List<ChatInfo> GetLatestTalksList() =>
    [
        .. ChatModule.GetShowList(ChatType.Private).Where(static line => !line.IsMainPlayer)
            .GroupBy(static line => line.name)
            .Select(static conversation => conversation.OrderBy(static line => line.time).Last()),
    ];

    private void AddFriend(FriendRecordItem friend)
    {
        // If the pool gives no row, this friend is left out and the others still appear.
        if (UIManager.LoadCommonUIs<FriendTalkItem>(FriendsPool).OrNull() is not { } item)
            return;
        item.Node.AttachTo(Need("MyFriend"));
        item.Node.Active = true;
        _friends.Add(item);
        item.Show(friend, _openConversation);
    }

    private void SetClearing(bool isClearing)
    {
        _isClearing = isClearing;
        Refresh();
    }

    private void Search(string name)
    {
        // Blanks alone count as no name; the text then stays in the input.
        if (name.Trim().Length == 0)
        {
            ShowFailureText("ChatPanel_NoTarget");
            return;
        }

        // Ready for the next search.
        Need<InputField>("SearchPlayer").Text = "";
        // Blanks around the name are cut, since conversations are matched by name. In the chat
        // panel, this ends in BackToPrivateTalkView.
        _openConversation(name.Trim());
    }
}

/// <summary>A recent conversation, with the last line that the other player wrote.</summary>
[Layout("ChatPanel/SelectItem")]
public sealed class LatestTalkItem : SubPanelLogic
{
    /// <summary>
    /// A row serves other conversations as the list scrolls, so every call sets all parts,
    /// including what is hidden. A value left out would remain from the previous player.
    /// </summary>
    public void Show(ChatInfo line, bool isClearing, Action<string> openConversation)
    {
        Open();
        BindButton(Node.GetComponent<Button>(), () => openConversation(line.name));
        BindButton(Need<Button>("BtnDelete"), () => ChatModule.RemoveConversation(line.name));
        Need("BtnDelete").Active = isClearing;
        // A model without an entry in the table gets the system's head icon.
        Need<UISprite>("HeadIcon").spriteName =
            TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId)?.Icon ?? GameConfigManager.GetStrVal("ChatSystemHead");
        Need<Text>("Name").Content = line.ShownName;
        Need("Level").Active = line.Level > 0;
        BindText("Level", $"{line.Level}");
        Need("Vip").Active = line.vip > 0;
        Need<UISprite>("Vip").spriteName = UtilTools.GetVipIconName(line.vip);
        BindText("Time", line.showTime);
        // The time makes room for the delete button.
        Need("Time").Active = !isClearing;
        Need<TextPic>("ChatText").Content = ChatModule.GenerateExpressionCode(line.ShownText, 16, 1);
    }
}

/// <summary>
/// A friend in the contacts; a click opens the conversation, whether the friend is online or not.
/// </summary>
[Layout("ChatPanel/FriendItem")]
public sealed class FriendTalkItem : SubPanelLogic
{
    public void Show(FriendRecordItem friend, Action<string> openConversation)
    {
        Open();
        // The action gets the name as it is, because it identifies the partner. Only the label
        // below escapes it.
        BindButton(Node.GetComponent<Button>(), () => openConversation(friend.name));
        Need<UISprite>("friendIcon").spriteName = UtilTools.GetSpriteName(friend.job, friend.sex);
        Need<Text>("friendName").Content = Engine.Windows.Text.Escape(friend.name);
        Need<UISprite>("Job").spriteName = UtilTools.GetJobIconSpriteName(friend.job);
        // Without a nation, the value is 0 and the icon is hidden.
        Need("Nation").Active = friend.country > 0;
        Need<UISprite>("Nation").spriteName = UtilTools.GetNationSpriteName(friend.country);
        BindText("friendLevel", $"{friend.level}");
        BindText("State", TextManager.GetUIString(friend.online == 1 ? "FriendPanel_Title_Online" : "FriendPanel_Title_Offline"));
    }
}
