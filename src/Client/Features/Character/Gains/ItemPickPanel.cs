/*
 * Collects notices of gains in three queues and lets them rise one step at a time. The Add methods
 * take an inactive row from a pool, fill it and queue it, or raise the count of an equal row that
 * still waits. OnFrame starts at most one item notice and one notice of experience or copper per
 * step, and the row returns to its pool when its tweens end. A row's entry in _waiting is removed
 * as it appears, so later gains get a new row.
 */
using System.Numerics;
using Orrin.Client.Features.Chat;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Character;

/// <summary>
/// Notices of what the player receives. They rise beside the role. Waiting notices of equal items are merged.
/// </summary>
public sealed class ItemPickPanel : PanelLogic
{
    private const double PauseSeconds = 0.7;

    /// <summary>Notices of rare items are larger and rise more slowly by this factor.</summary>
    private const float RareScale = 1.5f;

    /// <summary>
    /// Each name stands for a template below Templates and, through PoolOf, for the pool made from
    /// it.
    /// </summary>
    private static readonly string[] s_rows = ["ItemPick", "ExpPick", "CopperPick"];

    private readonly Queue<Node> _items = [];
    /// <summary>
    /// Holds one waiting row at most, as does _copper, since all gains of a kind share one id and
    /// are merged.
    /// </summary>
    private readonly Queue<Node> _experience = [];
    private readonly Queue<Node> _copper = [];

    /// <summary>Waiting notices that can be merged. The id names item and quality; it is "" for experience and copper.</summary>
    private readonly Dictionary<Node, (string Id, long Count)> _waiting = [];
    /// <summary>
    /// Filled when a row is queued. The mark has to go when the row is shown or cleared, because
    /// the pool hands the same node out again for other items.
    /// </summary>
    private readonly HashSet<Node> _rareRows = [];
    /// <summary>
    /// The real time before which OnFrame starts no further notice.
    /// </summary>
    private double _nextTime;
    private bool _isCopperNext;

    /// <summary>Whether notices of items are waiting, or any notice has just appeared.</summary>
    internal bool HasNotices => _items.Count > 0 || World.Clock.RealTime < _nextTime;

    public void AddItem(PackDataViewBaseItem item)
    {
        if (item.itemInfo is { } info)
            Add(info, item.StackNumber, info.iColorLevel);
    }

    /// <param name="color">The quality; -1 is the item's own.</param>
    public void AddItem(string id, long value, int color)
    {
        if (UtilsProp.GetItemInfo(id, 0) is { } info)
            Add(info, value, color == -1 ? info.iColorLevel : color);
    }

    /// <summary>A partner's friendship with the player has grown.</summary>
    /// <param name="id">The item whose icon is shown.</param>
    public void AddFriendShipItem(string id, string petID, int value)
    {
        if (UtilsProp.GetItemInfo(id, 0) is not { } info
            || TemplateManager.GetTemplateData<PartnerMainData>()?.Find(petID) is not { } partner)
            return;
        string text = UtilTools.FormatWith(TextManager.GetString("GetFriendShip"), TextManager.GetNameString(partner.partnerName), value);
        // The row gets no entry in _waiting, so friendship notices are never merged, not even with
        // a notice of the same item.
        Queue(info, 0, text);
        WriteToChat(text);
    }

    /// <param name="type">0 for experience, otherwise copper.</param>
    public void AddExpOrCopper(long value, int type)
    {
        var lines = type == 0 ? _experience : _copper;
        // With 300 waiting and 200 more gained, the waiting row is kept and its text becomes +500.
        var (row, sum) = MergeCount(lines, "", value);
        if (row == null)
            lines.Enqueue(row = TakeRow(type == 0 ? "ExpPick" : "CopperPick"));
        _waiting[row] = ("", sum);
        row.FindChild("name")!.GetComponent<Text>()!.Content = $"+{sum:N0}";
    }

    protected override void OnInit()
    {
        foreach (string row in s_rows)
            PoolManagerUtils.CreatePrefabPool(PoolOf(row), Need($"Templates/{row}"));
        GameSceneManager.mSceneChanged.Add(this, ClearListData);
    }

    protected override void OnClose(bool forceClose)
    {
        // Waiting rows go back to their pools before the pools are destroyed.
        ClearListData(true);
        foreach (string row in s_rows)
            PoolManagerUtils.DestoryPools(PoolOf(row));
    }

    protected override void OnFrame()
    {
        if (_items.Count + _experience.Count + _copper.Count == 0 || World.Clock.RealTime < _nextTime)
            return;
        // Waiting notices are discarded here, not postponed, as long as the role's gains are
        // listed.
        if (ObjectManager.mRole?.Get<Gains>().AreListed == true)
        {
            ClearNotices();
            return;
        }
        // Set before ShowRising, which replaces it with a longer pause for a rare item.
        _nextTime = World.Clock.RealTime + PauseSeconds;
        if (_items.TryDequeue(out Node? item))
            ShowRising(item, "ItemPick", Need("ItemPickContainer"), 110, 2.1);
        var side = _isCopperNext ? _copper : _experience;
        if (side.TryDequeue(out Node? line))
            ShowRising(line, _isCopperNext ? "CopperPick" : "ExpPick", Need("ExpOrCopperContainer"), 20, 1);
        // The side changes at each step, even if its queue was empty. A lone copper notice may
        // therefore wait one step longer.
        _isCopperNext = !_isCopperNext;
    }

    private static string PoolOf(string row) => "ItemPickPanel" + row;

    private static Node TakeRow(string row)
    {
        Node taken = PoolManagerUtils.PopPrefab(PoolOf(row))!;
        // The row stays hidden while it waits; ShowRising activates it.
        taken.Active = false;
        return taken;
    }

    private (Node? Row, long Count) MergeCount(Queue<Node> lines, string id, long count)
    {
        // A row without an entry in _waiting yields a null id here and so matches nothing.
        var same = lines.FirstOrDefault(row => _waiting.GetValueOrDefault(row).Id == id);
        return (same, count + (same == null ? 0 : _waiting[same].Count));
    }

    private void ShowRising(Node row, string kind, Node place, float height, double seconds)
    {
        _waiting.Remove(row);
        row.AttachTo(place);
        row.Active = true;
        (row.Area!.AnchoredPosition, row.LocalScale) = (Vector2.Zero, new(1.2f));
        // Remove reads the mark and clears it in one step.
        float size = _rareRows.Remove(row) ? RareScale : 1;
        // A rare item holds back the next notice for 0.7 × 1.5 × 1.5 = 1.575 seconds, an ordinary
        // one for 0.7. Experience and copper leave the pause as it is.
        if (kind == "ItemPick")
            _nextTime = World.Clock.RealTime + (PauseSeconds * size * size);
        // The row shrinks from 1.2 to its final size, then rises, and only then returns to the
        // pool. An item's rise takes 2.1 seconds, or 3.15 if it is rare.
        row.TweenScale(size, 0.3).WithEase(Ease.ExpoIn).OnEnd(() =>
            row.Area!.TweenAnchoredY(height, seconds * size).OnEnd(() => PoolManagerUtils.PushPrefab(PoolOf(kind), row)));
    }

    private static void WriteToChat(string text)
        => ChatModule.AddSpeechInfos(ChatType.System, "", text, time: UtilTools.GetTotleSeconds());

    /// <summary>
    /// The notice shows the merged sum, but the chat line only this gain. If 3 are waiting and 2
    /// more come, the notice says 5 and the chat 2.
    /// </summary>
    private void Add(ItemInfo info, long count, int quality)
    {
        string name = UtilsProp.GetName(info);
        bool isMoney = info.itemType == (int)ItemInfoType.Capital;
        string shown = isMoney ? name : LabelTool.Quality(name, quality);
        // The quality is part of the id, so the same item in two qualities gets two rows.
        string id = $"{info.strID}-{quality}";
        var (same, sum) = MergeCount(_items, id, count);
        string text = UtilTools.FormatWith(TextManager.GetString(isMoney ? "ItemPick_Captial" : "ItemPick_Item"), sum, shown);
        if (same != null)
            same.FindChild("name")!.GetComponent<Text>()!.Content = text;
        else
            same = Queue(info, quality, text);
        // Needed for a new row as well as a merged one, since MergeCount finds rows and their
        // counts only through this entry.
        _waiting[same] = (id, sum);
        WriteToChat(UtilTools.FormatWith(TextManager.GetString("ItemPick_Panel"), shown, count));
    }

    private Node Queue(ItemInfo info, int quality, string text)
    {
        Node row = TakeRow("ItemPick");
        BindImage(row.FindChild("Icon/pic")!.GetComponent<Image>(), UtilsProp.GetItemIconPath(info));
        row.FindChild("Icon/frame")!.GetComponent<UISprite>()!.spriteName = $"{quality}";
        row.FindChild("name")!.GetComponent<Text>()!.Content = text;
        // Rows are marked only here, so a merged gain needs no new mark: an equal id means an
        // equal quality.
        if (quality >= (int)ItemQuality.Purple)
            _rareRows.Add(row);
        _items.Enqueue(row);
        return row;
    }

    /// <summary>Waiting notices don't outlast their scene.</summary>
    private void ClearListData(bool isNewScene)
    {
        if (isNewScene)
            ClearNotices();
    }

    private void ClearNotices()
    {
        // Affects only rows that still wait. Those already rising have left the queues, and return
        // to the pool by their own tweens.
        _waiting.Clear();
        _rareRows.Clear();
        foreach (var (kind, rows) in (ReadOnlySpan<(string, Queue<Node>)>)[("ItemPick", _items),
            ("ExpPick", _experience), ("CopperPick", _copper)])
        {
            while (rows.TryDequeue(out Node? row))
                PoolManagerUtils.PushPrefab(PoolOf(kind), row);
        }
    }
}
