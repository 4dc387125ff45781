/*
 * Shows what a draw has brought and offers the next one. ShowSnatch and ShowWish create the panel
 * and, in its callback, first store the repeat offer and then pass the items to ShowItems. The
 * first item gets a cell of its own, while the others become pooled cells that start invisible and
 * fly out one after another. The cells and their effects stay in two lists until ClearItems gives
 * them up, which happens before new items are shown and on closing.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// Shows the prizes of a draw, the first one separately while the others fly to their positions, and offers to draw again.
/// </summary>
public sealed class LuckyRewardPanel : PanelLogic
{
    private const double FlightSeconds = 0.5;
    /// <summary>
    /// Limits the flying cells. FlyToGrid builds its target names from the index, so the layout
    /// needs ItemPoint1 to ItemPoint10.
    /// </summary>
    private const int GridCellCount = 10;

    private readonly List<NormalItem> _awardItems = [];
    private readonly List<Node> _luckEffectList = [];
    /// <summary>
    /// Read when the button is pressed, so the single binding in OnInit runs the offer set last.
    /// </summary>
    private Action? _repeat;

    public enum LuckyRewardType
    {
        Snatch = 0,
        Wish = 1,
    }

    /// <param name="items">The separate prize comes first.</param>
    /// <param name="buySnatchFunc">Repeats the draw.</param>
    public static void ShowSnatch(List<PackDataViewBaseItem> items, Action<SnatchTresureTpl> buySnatchFunc, SnatchTresureTpl? chest) =>
        UIManager.CreatePanel<LuckyRewardPanel>(window =>
        {
            // The item count decides the offer: up to two items give the single texts and
            // OneSpendValue, three or more the ten-draw texts and TenSpendValue.
            bool isTen = items.Count > 2;
            int neededSlots = items.Count - 1;
            window.SetRepeatOffer(
                isTen ? "SnatchTresurePanel_DescLeft02" : "SnatchTresurePanel_DescLeft01",
                isTen ? "SnatchTresurePanel_TenGiftDesc" : "SnatchTresurePanel_OneGiftDesc",
                (isTen ? chest?.TenSpendValue : chest?.OneSpendValue) ?? 0, chest?.SpendType == 0 ? "coin" : "ingot", () =>
                {
                    // Checked at the press, as the free space may have changed since the draw. The
                    // separate first item isn't counted, so a draw of 11 items asks for 10 free
                    // slots.
                    if (!Instance.Get<TempPackageDataView>()!.isExistFreeItems(neededSlots))
                    {
                        SystemPrompt.ShowMsgBox("TempKnapsackPanel_NoSpaceTitleText",
                            TextManager.GetUIString("TempBag_NoEnoughSpace") ?? "");
                        return;
                    }
                    window.HideSelf();
                    // Without a chest the offer shows a price of 0, and the button only closes the
                    // window.
                    if (chest is not null)
                        buySnatchFunc(chest);
                });
            window.ShowItems(items);
        });

    /// <param name="price">The price of one wish.</param>
    /// <param name="kind">0 for one wish, 1 for ten.</param>
    public static void ShowWish(List<PackDataViewBaseItem> items, Action<int> buyWishFunc, int price, int kind) =>
        UIManager.CreatePanel<LuckyRewardPanel>(window =>
        {
            int neededSlots = items.Count - 1;
            window.SetRepeatOffer("WishPanel_LuckRewardAgain",
                kind == 0 ? "WishPanel_OneBuy_Again" : "WishPanel_TenBuy_Again", kind == 0 ? price : price * 10, "ingot", () =>
                {
                    if (!Instance.Get<TempPackageDataView>()!.isExistFreeItems(neededSlots))
                    {
                        ShowTipText("TempBag_NoEnoughSpace");
                        return;
                    }
                    // Only a single wish hides the panel first; with ten wishes it stays open
                    // while the purchase is requested.
                    if (kind == 0)
                        window.HideSelf();
                    buyWishFunc(kind);
                });
            window.ShowItems(items);
        });

    protected override void OnInit()
    {
        BindButton("CloseButton", HideSelf);
        BindButton("OnceAgainBtn", () => _repeat?.Invoke());
    }

    /// <summary>Enter closes the window, as it must not buy another draw.</summary>
    protected override Button? FindEnterButton() => Need<Button>("CloseButton");

    protected override void OnClose(bool forceClose)
    {
        ClearItems();
        AwardCells.Recycle(Need("BasicItemPoint"));
    }

    /// <summary>Items with a special effect, and the quality that they need for it; 0 is any.</summary>
    private static Dictionary<string, int> LuckyItems =>
        (GameConfigManager.GetStrVal("LuckyShowEffItems") ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(static entry => entry.Split(':'))
            .GroupBy(static entry => entry[0])
            .ToDictionary(static same => same.Key, static same => UtilTools.IntParse(same.Last().ElementAtOrDefault(1)));

    private void SetRepeatOffer(string title, string text, int price, string currency, Action repeat)
    {
        BindText("OnceAgainBtn/Title", title);
        BindText("GiftDesc", text);
        BindText("OnceAgainBtn/Cost", $"{price:N0}");
        Need<UISprite>("OnceAgainBtn/Icon").spriteName = currency;
        _repeat = repeat;
    }

    private void ShowItems(List<PackDataViewBaseItem> items)
    {
        ClearItems();
        AwardCells.Show(Need("BasicItemPoint"), items.Take(1));
        // The name stays blank for an empty list or a first item without itemInfo.
        BindText("BasicName", items is [{ itemInfo: { } first }, ..] ? UtilsProp.GetColorName(first) : "");
        PackDataViewBaseItem[] rest = [.. items.Skip(1)];
        // Shuffles the copy, so the caller's list keeps its order. It comes before the Take, so
        // with more than ten items chance also decides which ones get a cell.
        Random.Shared.Shuffle(rest);
        // The property parses the setting at each read, so it is read once for the loop. If an
        // item is listed twice, as in "a:3,a:4", the last entry counts.
        var lucky = LuckyItems;
        foreach (var item in rest.Take(GridCellCount))
        {
            // An item without a cell is skipped before it is listed. The later cells move up and
            // leave no gap in the grid.
            if (UIManager.CreateNormalItem(item.itemInfo, item.StackNumber, tip: true).OrNull() is not { } cell)
                continue;
            cell.Node.AttachTo(Need("ItemPoint"));
            cell.Node.Area!.SetAnchors(new(0.5f), new(0.5f));
            cell.Node.Area!.AnchoredPosition = default;
            // Cells wait at the centre for their turn, so scale zero keeps them out of sight until
            // Fly enlarges them.
            cell.Node.LocalScale = Vector3.Zero;
            _awardItems.Add(cell);
            if (item.itemInfo is { } info && lucky.TryGetValue(info.strID, out int quality)
                && (quality == 0 || quality == info.iColorLevel))
            {
                // The copy hangs on a pooled cell, so it is listed for ClearItems to destroy;
                // otherwise the cell would take the effect along to its next use.
                Node effect = Need("EUI_FirstPay01").Copy(cell.Node);
                effect.Active = true;
                _luckEffectList.Add(effect);
            }
        }
        if (_awardItems.Count == 1)
            Fly(_awardItems[0].Node, Need("ItemCentrePoint"));
        else
            FlyToGrid(0);
    }

    /// <summary>
    /// Flies the cells in sequence: the end of one flight starts the next, so ten cells take about
    /// 5 seconds. An index past the list ends the chain, which also covers an empty list.
    /// </summary>
    private void FlyToGrid(int index)
    {
        if (index < _awardItems.Count)
            Fly(_awardItems[index].Node, Need($"ItemPoint{index + 1}")).OnEnd(() => FlyToGrid(index + 1));
    }

    /// <summary>
    /// Runs scale, rotation and movement together for the same time. Only the movement is returned,
    /// and its end stands for the whole flight.
    /// </summary>
    private static Tween Fly(Node cell, Node to)
    {
        cell.LocalEulerAngles = new(0, 0, -90);
        cell.TweenScale(1, FlightSeconds);
        cell.TweenRotation(Vector3.Zero, FlightSeconds);
        return cell.Area!.TweenAnchoredPosition(to.Area!.AnchoredPosition, FlightSeconds);
    }

    private void ClearItems()
    {
        _luckEffectList.ForEach(static effect => effect.Destroy());
        _luckEffectList.Clear();
        foreach (var cell in _awardItems)
        {
            if (cell == null)
                continue;
            // Scale and rotation are tweened on the node but the position on its area, so both are
            // stopped. Then scale and angle are reset, because a cell that was still waiting would
            // go back to the pool at scale zero.
            Tween.Stop(cell.Node);
            Tween.Stop(cell.Node.Area!);
            (cell.Node.LocalScale, cell.Node.LocalEulerAngles) = (Vector3.One, Vector3.Zero);
            UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell.Node);
        }
        _awardItems.Clear();
    }
}
