using System.Numerics;
using Orrin.Client.Features.Chat;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Character;

/// <summary>Tells of what the player gains, one thing after the other, in lines that rise over the world.</summary>
public sealed class ItemPickPanel : PanelLogic
{
    private const double Pause = 0.5;

    private static readonly string[] s_rows = ["ItemPick", "ExpPick", "CopperPick"];

    private readonly Queue<Node> _items = [];
    private readonly Queue<Node> _experience = [];
    private readonly Queue<Node> _copper = [];
    private double _next;
    private bool _isCoppersTurn;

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

    /// <summary>A partner likes the player better.</summary>
    /// <param name="id">The item whose picture shows.</param>
    public void AddFriendShipItem(string id, string petID, int value)
    {
        if (UtilsProp.GetItemInfo(id, 0) is not { } info || TemplateManager.GetTemplateData<PartnerMainData>()?.Find(petID) is not { } partner)
            return;
        string text = UtilTools.FormatWith(TextManager.GetString("GetFriendShip"), TextManager.GetNameString(partner.partnerName), value);
        Queue(info, 0, text);
        TellChat(text);
    }

    /// <param name="type">0 for experience, otherwise copper.</param>
    public void AddExpOrCopper(long value, int type)
    {
        Node row = Take(type == 0 ? "ExpPick" : "CopperPick");
        row.FindChild("name")!.GetComponent<Text>()!.Content = $"+{value}";
        (type == 0 ? _experience : _copper).Enqueue(row);
    }

    protected override void OnInit()
    {
        foreach (string row in s_rows)
            PoolManagerUtils.CreatePrefabPool(PoolOf(row), Need($"Templates/{row}"));
        GameSceneManager.mSceneChanged.Add(this, ClearListData);
    }

    protected override void OnClose(bool forceClose)
    {
        ClearListData(true);
        foreach (string row in s_rows)
            PoolManagerUtils.DestoryPools(PoolOf(row));
    }

    protected override void OnFrame()
    {
        if (_items.Count + _experience.Count + _copper.Count == 0 || World.Clock.RealTime < _next)
            return;
        _next = World.Clock.RealTime + Pause;
        if (_items.TryDequeue(out Node? item))
            Rise(item, "ItemPick", Need("ItemPickContainer"), 75, 1);
        var side = _isCoppersTurn ? _copper : _experience;
        if (side.TryDequeue(out Node? line))
            Rise(line, _isCoppersTurn ? "CopperPick" : "ExpPick", Need("ExpOrCopperContainer"), 55, 0.5);
        _isCoppersTurn = !_isCoppersTurn;
    }

    private static string PoolOf(string row) => "ItemPickPanel" + row;

    private static Node Take(string row)
    {
        Node taken = PoolManagerUtils.PopPrefab(PoolOf(row))!;
        taken.Active = false;
        return taken;
    }

    private static void Rise(Node row, string kind, Node place, float height, double seconds)
    {
        row.AttachTo(place);
        row.Active = true;
        (row.Area!.AnchoredPosition, row.LocalScale) = (Vector2.Zero, new(1.2f));
        row.TweenScale(1, 0.3).WithEase(Ease.ExpoIn).OnEnd(() =>
            row.Area!.TweenAnchoredY(height, seconds).OnEnd(() => PoolManagerUtils.PushPrefab(PoolOf(kind), row)));
    }

    private static void TellChat(string text)
        => ChatModule.AddSpeechInfos(ChatType.System, "", text, time: UtilTools.GetTotleSeconds());

    private void Add(ItemInfo info, long count, int quality)
    {
        string name = UtilsProp.GetName(info);
        bool isMoney = info.itemType == (int)ItemInfoType.Capital;
        string shown = isMoney ? name : LabelTool.Quality(name, quality);
        Queue(info, quality, UtilTools.FormatWith(TextManager.GetString(isMoney ? "ItemPick_Captial" : "ItemPick_Item"), count, shown));
        TellChat(UtilTools.FormatWith(TextManager.GetString("ItemPick_Panel"), shown, count));
    }

    private void Queue(ItemInfo info, int quality, string text)
    {
        Node row = Take("ItemPick");
        BindImage(row.FindChild("Icon/pic")!.GetComponent<Image>(), UtilsProp.GetItemIconPath(info));
        row.FindChild("Icon/frame")!.GetComponent<UISprite>()!.spriteName = $"{quality}";
        row.FindChild("name")!.GetComponent<Text>()!.Content = text;
        _items.Enqueue(row);
    }

    /// <summary>After a change of scenes nothing waits any more.</summary>
    private void ClearListData(bool isNewScene)
    {
        if (!isNewScene)
            return;
        foreach (var (kind, rows) in (ReadOnlySpan<(string, Queue<Node>)>)[("ItemPick", _items), ("ExpPick", _experience), ("CopperPick", _copper)])
        {
            while (rows.TryDequeue(out Node? row))
                PoolManagerUtils.PushPrefab(PoolOf(kind), row);
        }
    }
}
