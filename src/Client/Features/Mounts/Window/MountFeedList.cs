/*
 * Lists each food with its stock, the meals left today and buttons to feed or to buy. Paint fills
 * one row per food, and each row keeps its item cell in _cells until the panel hides. A click on
 * the feed button works out the number of meals again, then feeds, tells why it can't, or opens
 * the quick shop.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Features;

/// <summary>The food for mounts, and how much of it the player has.</summary>
[Layout("MountPanel/Root/Center/Main/FeedsContainer")]
public sealed class MountFeedList : SubPanelLogic
{
    /// <summary>
    /// Mounts.Feed sends one request per meal, so this also limits the requests that one click
    /// sends.
    /// </summary>
    private const int MaxMealsPerClick = 50;

    /// <summary>How much of a food the player should have. The quick shop suggests buying what is missing.</summary>
    private const int TargetStock = 10;

    /// <summary>
    /// The item cell of each row, so that painting again updates the cell instead of creating a
    /// second one.
    /// </summary>
    private readonly Dictionary<Node, NormalItem> _cells = [];
    private NodeCopies _rows = null!;

    /// <summary>
    /// Needs OnInit to have run, which creates _rows.
    /// </summary>
    public void Paint(Mounts mounts) => _rows.Show(Mounts.Feeds, (row, feed) => PaintRow(mounts, row, feed));

    protected override void OnInit() => _rows = new(Need("FeedItemPrefab"), Node);

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is { } role)
            Paint(role.Get<Mounts>());
    }

    protected override void OnHide()
    {
        foreach (NormalItem cell in _cells.Values)
        {
            // Recycle takes its argument by ref, and a foreach variable can't be passed that way,
            // hence the copy.
            NormalItem? removed = cell;
            NormalItem.Recycle(ref removed);
        }
        // Without this, the next PaintRow would find the recycled cells and use them again.
        _cells.Clear();
    }

    private void PaintRow(Mounts mounts, Node row, ItemInfo feed)
    {
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(feed.strID);
        // Creates a cell only for a row that has none. If creation fails, cell stays null, and the
        // rest of the row is still painted.
        if (!_cells.TryGetValue(row, out NormalItem? cell) && UIManager.CreateNormalItem(feed, tip: true).OrNull() is { } created)
        {
            created.PutInto(row.FindChild("normalItemContainer")!);
            _cells.Add(row, cell = created);
        }
        if (cell != null)
        {
            cell.param.num = owned;
            cell.SetItemNumOrLv(owned);
            cell.Node.GetOrAddComponent<OpacityGroup>().Opacity = owned > 0 ? 1 : 0.5f;
            cell.redPoint.Active = mounts.CanFeed(feed);
        }

        row.Name = feed.strID;
        TextOf(row, "name").Content = TextManager.GetNameString(feed.strID) ?? "";
        TextOf(row, "des").Content = TextManager.GetPropsString(feed.strID + "_desc") ?? "";
        TextOf(row, "left").Content = ShowFeedItemName(mounts, feed.iColorLevel);
        int meals = MealsPerClick(mounts, feed);
        TextOf(row, "useBtn/Text").Content = meals > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("MountPanel_FeedMeals"), meals)
            : TextManager.GetUIString("MountPanel_Feed");
        // The handler holds the food of this painting, and it counts the meals at the click, not
        // from the label.
        BindButton(row.FindChild("useBtn")!.GetComponent<Button>(), () => OnFeedBtnClick(feed), coolTime: 0.3f);
        BindButton(row.FindChild("addBtn")!.GetComponent<Button>(), () => Buy(feed));
    }

    private static Text TextOf(Node row, string name) => row.FindChild(name)!.GetComponent<Text>()!;

    /// <summary>How many more meals of a colour the mount takes today; empty without a limit.</summary>
    private static string ShowFeedItemName(Mounts mounts, int colour)
    {
        // MealsToday is null for a colour without a daily limit.
        if (mounts.MealsToday(colour) is not var (left, max))
            return "";
        string text = $"{left}/{max}";
        return UtilTools.FormatWith(TextManager.GetUIString("MountPanel_LeftToday"),
            left > 0 ? LabelTool.GreenString(text) : LabelTool.RedString(text));
    }

    /// <summary>
    /// The smallest of the meals left today, the cap and the stock. With 8 left and 3 owned it is
    /// 3; with no daily limit and 80 owned it is 50. It is 0 without an active mount or at the last
    /// step.
    /// </summary>
    private static int MealsPerClick(Mounts mounts, ItemInfo feed) =>
        Instance.Get<MountDataView>()!.GetActiveRemoteMount() is { } mount && mount.stepLevel < Mounts.MaxStep
            ? Math.Min(Math.Min(mounts.MealsToday(feed.iColorLevel)?.Left ?? MaxMealsPerClick, MaxMealsPerClick),
                Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(feed.strID))
            : 0;

    private static void OnFeedBtnClick(ItemInfo feed)
    {
        if (ObjectManager.mRole is not { } role || Instance.Get<MountDataView>()!.GetActiveRemoteMount() is not { } mount)
            return;
        var mounts = role.Get<Mounts>();
        // The order matters: the last step and a used-up daily limit also give 0 meals, so they
        // are ruled out before the branch that buys. Without a daily limit, the comparison with
        // null is false and the check passes.
        if (mount.stepLevel >= Mounts.MaxStep)
            ShowFailureText("MountPanel_GetMaxStep");
        else if (mounts.MealsToday(feed.iColorLevel)?.Left <= 0)
            ShowFailureText("MountPanel_FedToday");
        else if (MealsPerClick(mounts, feed) is > 0 and var meals)
            Mounts.Feed(feed.iColorLevel, meals);
        else
            Buy(feed);
    }

    private static void Buy(ItemInfo feed) => ObjectManager.mRole?.Get<Purse>().FastBuyShop(feed.strID, TargetStock, null);
}
