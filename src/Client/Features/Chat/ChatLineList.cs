/*
 * Shows one channel's lines as pooled rows inside a scroll view. Init must run first, because it
 * finds the scroll view and creates the two pools that Append draws from. Fill replaces all rows
 * and Add appends one, counting it as unread if the player has scrolled up. The flag _followsEnd
 * links the parts: OnScrolled sets or clears it, and OnLateFrame holds the view at the end while
 * it is set.
 */
using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>The lines of one channel, newest at the bottom. The list follows new lines unless the player has scrolled up.</summary>
[Layout("ChatPanel/BottomBg")]
public sealed class ChatLineList : UIBase
{
    private const string OthersPool = PoolManagerUtils.PoolKey.Prefab_LeftChatItemU;
    private const string OwnPool = PoolManagerUtils.PoolKey.Prefab_RightChatItemU;

    /// <summary>
    /// Oldest row first, so that Dequeue gives the row to drop when the list is full.
    /// </summary>
    private readonly Queue<ChatItem> _shown = [];
    private ScrollView _scroll = null!;
    /// <summary>
    /// The content's height at the last scroll event, which lets OnScrolled tell growth from
    /// scrolling.
    /// </summary>
    private float _contentHeight;
    private int _unread;
    private bool _followsEnd = true;

    public void Init()
    {
        _scroll = Need<ScrollView>("Scroll View");
        _scroll.Moved.Add(this, OnScrolled);
        UIManager.CreateUIPrefabPool<LeftChatItem>(OthersPool, Need("LeftChatItem"));
        UIManager.CreateUIPrefabPool<RightChatItemU>(OwnPool, Need("RightChatItem"));
        BindButton(Need<Button>("NewsBtn"), ScrollToEnd);
    }

    public void Fill(IEnumerable<ChatInfo> lines)
    {
        Clear();
        foreach (ChatInfo line in lines)
            Append(line);
        ScrollToEnd();
    }

    public void Add(ChatInfo line)
    {
        Append(line);
        if (!_followsEnd)
            ShowUnread(_unread + 1);
    }

    /// <summary>
    /// Rows go back to their pools before the pools are destroyed.
    /// </summary>
    public void Close()
    {
        Clear();
        UIManager.DestroyPrefabPool(OthersPool);
        UIManager.DestroyPrefabPool(OwnPool);
    }

    protected override void OnLateFrame()
    {
        if (_followsEnd && _scroll.Position.Y > 0)
            _scroll.Position = Vector2.Zero;
    }

    private void Append(ChatInfo line)
    {
        // Makes room before loading, so the queue never holds more than MAXCHATITEMS rows.
        while (_shown.Count >= ChatModule.MAXCHATITEMS)
            _shown.Dequeue().DestroySelf();
        ChatItem? item = line.IsMainPlayer ? UIManager.LoadCommonUIs<RightChatItemU>(OwnPool)
            : UIManager.LoadCommonUIs<LeftChatItem>(OthersPool);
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

    /// <summary>
    /// Doesn't move the view itself: OnLateFrame does that once the flag is set.
    /// </summary>
    private void ScrollToEnd()
    {
        _followsEnd = true;
        ShowUnread(0);
    }

    /// <summary>New lines move the content, too, but only the player's scrolling stops the list from following its end.</summary>
    private void OnScrolled(Vector2 position)
    {
        float height = _scroll.Content!.Area!.Height;
        // If the height went from 900 to 940 since the last event, a new line caused the move and
        // the list keeps following. An unchanged 940 means that the player scrolled.
        bool isByPlayer = height == _contentHeight;
        _contentHeight = height;
        if (position.Y <= 0.001f)
            ScrollToEnd();
        else if (isByPlayer)
            _followsEnd = false;
    }

    private void ShowUnread(int count)
    {
        _unread = count;
        Need("NewsBtn").Active = count > 0;
        BindText("NewsBtn/Text", UtilTools.FormatWith(TextManager.GetUIString("ChatTipNews"), count));
    }
}
