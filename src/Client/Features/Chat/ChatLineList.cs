using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>The lines of one channel, the newest at the bottom. They stay where they are while the player reads further up.</summary>
[Layout("ChatPanel/BottomBg")]
public sealed class ChatLineList : UIBase
{
    private const string Others = PoolManagerUtils.PoolKey.Prefab_LeftChatItemU;
    private const string Own = PoolManagerUtils.PoolKey.Prefab_RightChatItemU;

    private readonly Queue<ChatItem> _shown = [];
    private ScrollView _scroll = null!;
    private float _height;
    private int _unread;
    private bool _followsEnd = true;

    public void Init()
    {
        _scroll = Need<ScrollView>("Scroll View");
        _scroll.Moved.Add(this, OnMoved);
        UIManager.CreateUIPrefabPool<LeftChatItem>(Others, Need("LeftChatItem"));
        UIManager.CreateUIPrefabPool<RightChatItemU>(Own, Need("RightChatItem"));
        BindButton(Need<Button>("NewsBtn"), GoToEnd);
    }

    public void Fill(IEnumerable<ChatInfo> lines)
    {
        Clear();
        foreach (ChatInfo line in lines)
            Append(line);
        GoToEnd();
    }

    public void Add(ChatInfo line)
    {
        Append(line);
        if (!_followsEnd)
            ShowUnread(_unread + 1);
    }

    public void Close()
    {
        Clear();
        UIManager.DestroyPrefabPool(Others);
        UIManager.DestroyPrefabPool(Own);
    }

    protected override void OnLateFrame()
    {
        if (_followsEnd && _scroll.Position.Y > 0)
            _scroll.Position = Vector2.Zero;
    }

    private void Append(ChatInfo line)
    {
        while (_shown.Count >= ChatModule.MAXCHATITEMS)
            _shown.Dequeue().DestroySelf();
        ChatItem? item = line.IsMainPlayer ? UIManager.LoadCommonUIs<RightChatItemU>(Own) : UIManager.LoadCommonUIs<LeftChatItem>(Others);
        if (item == null)
            return;
        item.Node.AttachTo(_scroll.Content!);
        item.Node.Active = true;
        item.SetContent(line);
        _shown.Enqueue(item);
        Need("Empty").Active = false;
    }

    private void Clear()
    {
        while (_shown.TryDequeue(out ChatItem? item))
            item.DestroySelf();
        Need("Empty").Active = true;
    }

    private void GoToEnd()
    {
        _followsEnd = true;
        ShowUnread(0);
    }

    /// <summary>Lines that come move the content, too; only the player's own hand decides whether the end is followed.</summary>
    private void OnMoved(Vector2 position)
    {
        float height = _scroll.Content!.Area!.Height;
        bool isByHand = height == _height;
        _height = height;
        if (position.Y <= 0.001f)
            GoToEnd();
        else if (isByHand)
            _followsEnd = false;
    }

    private void ShowUnread(int count)
    {
        _unread = count;
        Need("NewsBtn").Active = count > 0;
        BindText("NewsBtn/Text", UtilTools.FormatWith(TextManager.GetUIString("ChatTipNews"), count));
    }
}
