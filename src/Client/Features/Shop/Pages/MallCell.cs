using Orrin.Client.Features.Character;
using PayGoodInfo = Orrin.Client.Messages.MessageDefine.PayGoodInfo;

namespace Orrin.Client.Features.Shop;

[Layout("MallPage/PropItem")]
public sealed class MallCell : SubPanelLogic
{
    private const string ParcelPrefix = "Gift_";
    private const string ParcelIcon = "Item6010001";
    private const int FullPricePercent = 100;
    private const long SecondsPerDay = 24 * 60 * 60;

    /// <summary>The time until the end of a parcel's sale is only shown if it is shorter than this.</summary>
    private const int MaxShownDays = 31;

    private NormalItem? _item;

    /// <summary>What is left of the good's stock or, if that isn't limited, of the player's daily limit. Null without either.</summary>
    public static (int Remaining, int Total)? RemainingOf(PayGoodInfo good)
        => good.count != 0 ? (Math.Max(0, good.count - good.sold), good.count)
            : good.dailyBuy != 0 ? (Math.Max(0, good.dailyBuy - good.myNum), good.dailyBuy)
            : null;

    /// <summary>The text about the stock; empty without a limit.</summary>
    public static string StockText(PayGoodInfo good) => RemainingOf(good) is not var (remaining, all) ? ""
        : UtilTools.FormatWith(TextManager.GetUIString("PayShoppingPanel_Left"),
            remaining < 1 ? LabelTool.RedString("0") : LabelTool.GreenString($"{remaining}"), all);

    /// <param name="refresh">Called when the countdown in the row ends.</param>
    public void Show(PayGoodInfo good, bool isChosen, Action<PayGoodInfo> select, Action refresh)
    {
        Open();
        bool isParcel = good.strId.StartsWith(ParcelPrefix, StringComparison.Ordinal);
        NormalItem.Show(ref _item, Need("ItemPoint"), new() { itemInfo = UtilsProp.GetItemInfo(isParcel ? ParcelIcon : good.strId, 0) });
        Need<Text>("ItemName").Content = TextManager.GetNameString(good.strId);
        Need<Text>("NewPrice").Content = $"{good.price:N0}";

        bool isSoldOut = RemainingOf(good)?.Remaining < 1, isCheaper = good.discount is not (0 or FullPricePercent);
        Need("OldPrice").Active = isCheaper;
        Need("LabelDiscount").Active = isCheaper && !isSoldOut;
        if (isCheaper)
        {
            Need<Text>("OldPrice").Content = LabelTool.Strikethrough($"{good.price * FullPricePercent / good.discount:N0}");
            Need<Text>("LabelDiscount/Text").Content = UtilTools.FormatWith(
                TextManager.GetUIString("PayShoppingPanel_Discount"), 100 - good.discount);
        }
        Need("NewTip").Active = good.newGoods == 1;
        Need("MaskNoGoods").Active = isSoldOut;
        Need("SelectedImg").Active = isChosen;
        Need<Text>("LeftNum").Content = StockText(good);
        ShowTime(good, isParcel, refresh);
        BindButton(Node.GetComponent<Button>(), () => select(good), ButtonAniType.none);
    }

    protected override void OnClose()
    {
        CountDown.Stop(Need<Text>("Limit"));
        NormalItem.Recycle(ref _item);
    }

    private void ShowTime(PayGoodInfo good, bool isParcel, Action refresh)
    {
        Text label = Need<Text>("Limit");
        CountDown.Stop(label);
        long now = UtilTools.GetSconds();
        label.Node.Active = now < good.onTime || isParcel && good.offTime - now < MaxShownDays * SecondsPerDay;
        if (now < good.onTime)
            CountDown.Until(label, good.onTime, static remaining => FormatTime("PayShoppingPanel_On", remaining), refresh);
        else if (label.Node.Active)
            CountDown.Until(label, good.offTime, static remaining => FormatTime("PayShoppingPanel_Off", remaining), refresh);
    }

    private static string FormatTime(string key, int seconds) => UtilTools.FormatWith(TextManager.GetUIString(key), GetShopLeft(seconds));

    /// <summary>Days and hours, or hours and minutes.</summary>
    internal static string GetShopLeft(long seconds)
    {
        TimeSpan duration = TimeSpan.FromSeconds(seconds);
        return duration.Days > 0 ? $"{duration.Days}{Unit("PayShoppingPanel_Day")}{duration.Hours}{Unit("PayShoppingPanel_Hour")}"
            : $"{duration.Hours}{Unit("PayShoppingPanel_Hour")}{duration.Minutes}{Unit("PayShoppingPanel_minute")}";

        static string Unit(string key) => TextManager.GetUIString(key);
    }
}
