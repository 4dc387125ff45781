using Orrin.Client.Features.Friends;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>Whom the player could whisper to: those who did of late, and his friends.</summary>
[Layout("ChatPanel/PrivateTalkView")]
public sealed class PrivateTalk : UIBase
{
    private const string Latest = PoolManagerUtils.PoolKey.Prefab_LatestTalkItem;
    private const string Friends = PoolManagerUtils.PoolKey.Prefab_MyFriendTalkItem;

    private readonly List<FriendTalkItem> _friends = [];
    private Action<string> _talkTo = null!;
    private bool _isClearing;

    public void Init(Action<string> talkTo)
    {
        _talkTo = talkTo;
        UIManager.CreateUIPrefabPool<LatestTalkItem>(Latest, Need("SelectItem"));
        UIManager.CreateUIPrefabPool<FriendTalkItem>(Friends, Need("FriendItem"));
        BindButton("BtnClean", () => Clear(true));
        BindButton("BtnComplete", () => Clear(false));
        BindButton("SearchPlayerBtn", () => Search(Need<InputField>("SearchPlayer").Text));
        Need<InputField>("SearchPlayer").Submitted.Add(this, Search);
        ChatModule.Heard.Add(this, line =>
        {
            if (line.type == ChatType.Private)
                Repaint();
        });
    }

    public void Refresh()
    {
        Paint();
        PoolManagerUtils.ClearPoolList(Friends, _friends);
        foreach (FriendRecordItem friend in ObjectManager.mRole?.Get<Friendships>().friendRecord.GetAllFriendList() ?? [])
            AddFriend(friend);
        Need("NoFriend").Active = _friends.Count == 0;
    }

    /// <summary>Who has whispered. The player's friends are the same as before.</summary>
    public override void Paint()
    {
        List<ChatInfo> talks = GetLatestTalksList();
        LoopScrollManager.Show<LatestTalkItem>(Need<RecyclingList>("LatestTalk"), talks.Count, Latest,
            (row, index) => row.Show(talks[index], _isClearing, _talkTo));
        Need("BtnClean").Active = !_isClearing && talks.Count > 0;
        Need("BtnComplete").Active = _isClearing;
        Need("NoTalk").Active = talks.Count == 0;
    }

    public void Close()
    {
        LoopScrollManager.Clear(Need<RecyclingList>("LatestTalk"));
        PoolManagerUtils.ClearPoolList(Friends, _friends);
        UIManager.DestroyPrefabPool(Latest);
        UIManager.DestroyPrefabPool(Friends);
    }

    /// <summary>The last line of each who has whispered, those who began first at the top.</summary>
    public static List<ChatInfo> GetLatestTalksList() =>
    [
        .. ChatModule.GetShowList(ChatType.Private).Where(static line => !line.IsMainPlayer)
            .GroupBy(static line => line.name)
            .Select(static talk => talk.MaxBy(static line => line.time)!),
    ];

    private void AddFriend(FriendRecordItem friend)
    {
        if (UIManager.LoadCommonUIs<FriendTalkItem>(Friends).OrNull() is not { } item)
            return;
        item.Node.AttachTo(Need("MyFriend"));
        item.Node.Active = true;
        _friends.Add(item);
        item.Show(friend, _talkTo);
    }

    private void Clear(bool isClearing)
    {
        _isClearing = isClearing;
        Refresh();
    }

    private void Search(string name)
    {
        if (name.Trim().Length == 0)
        {
            TellFailure("ChatPanel_NoTarget");
            return;
        }

        // The next name begins anew.
        Need<InputField>("SearchPlayer").Text = "";
        _talkTo(name.Trim());
    }
}

/// <summary>Somebody who has whispered, and what he said last.</summary>
[Layout("ChatPanel/SelectItem")]
public sealed class LatestTalkItem : SubPanelLogic
{
    public void Show(ChatInfo line, bool isClearing, Action<string> talkTo)
    {
        Open();
        BindButton(Node.GetComponent<Button>(), () => talkTo(line.name));
        BindButton(Need<Button>("BtnDelete"), () => ChatModule.ForgetTalk(line.name));
        Need("BtnDelete").Active = isClearing;
        Need<UISprite>("HeadIcon").spriteName =
            TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId)?.Icon ?? GameConfigManager.GetStrVal("ChatSystemHead");
        BindText("Name", line.ShownName);
        Need("Level").Active = line.Level > 0;
        BindText("Level", $"{line.Level}");
        Need("Vip").Active = line.vip > 0;
        Need<UISprite>("Vip").spriteName = UtilTools.GetVipIconName(line.vip);
        BindText("Time", line.showTime);
        Need("Time").Active = !isClearing;
        Need<TextPic>("ChatText").Content = ChatModule.GenerateExpressionCode(line.ShownText, 16, 1);
    }
}

/// <summary>A friend to talk to.</summary>
[Layout("ChatPanel/FriendItem")]
public sealed class FriendTalkItem : SubPanelLogic
{
    public void Show(FriendRecordItem friend, Action<string> talkTo)
    {
        Open();
        BindButton(Node.GetComponent<Button>(), () => talkTo(friend.name));
        Need<UISprite>("friendIcon").spriteName = UtilTools.GetSpriteName(friend.job, friend.sex);
        BindText("friendName", Engine.Windows.Text.Escape(friend.name));
        Need<UISprite>("Job").spriteName = UtilTools.GetJobIconSpriteName(friend.job);
        Need("Nation").Active = friend.country > 0;
        Need<UISprite>("Nation").spriteName = UtilTools.GetNationSpriteName(friend.country);
        BindText("friendLevel", $"{friend.level}");
        BindText("State", TextManager.GetUIString(friend.online == 1 ? "FriendPanel_Title_Online" : "FriendPanel_Title_Offline"));
    }
}
