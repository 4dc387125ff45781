using Orrin.Client.Features.Character;
using PayGoodInfo = Orrin.Client.Messages.MessageDefine.PayGoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>A good of the mall in its list.</summary>
[Layout("MallPage/PropItem")]
public sealed class MallCell : SubPanelLogic
{
    private const string Parcel = "Gift_";
    private const string Box = "Item6010001";
    private const int NoDiscount = 100;
    private const int LongTime = 31;

    private static readonly long s_day = (long)TimeSpan.FromDays(1).TotalSeconds;

    private NormalItem? _item;

    /// <summary>How many the player can still buy, and of how many; null for any number.</summary>
    public static (int Left, int Of)? LeftOf(PayGoodInfo good)
        => good.count != 0 ? (Math.Max(0, good.count - good.sold), good.count)
            : good.dailyBuy != 0 ? (Math.Max(0, good.dailyBuy - good.myNum), good.dailyBuy)
            : null;

    /// <summary>The same in words.</summary>
    public static string StockOf(PayGoodInfo good) => LeftOf(good) is not var (left, all) ? ""
        : UtilTools.FormatWith(TextManager.GetUIString("PayShoppingPanel_Left"),
            left < 1 ? LabelTool.RedString("0") : LabelTool.GreenString($"{left}"), all);

    /// <param name="look">The player looks at it.</param>
    /// <param name="refresh">Its time has come, or is over.</param>
    public void Show(PayGoodInfo good, bool isChosen, Action<PayGoodInfo> look, Action refresh)
    {
        Open();
        bool isParcel = good.strId.StartsWith(Parcel, StringComparison.Ordinal);
        NormalItem.Show(ref _item, Need("ItemPoint"), new() { itemInfo = UtilsProp.GetItemInfo(isParcel ? Box : good.strId, 0) });
        Need<Text>("ItemName").Content = TextManager.GetNameString(good.strId);
        Need<Text>("NewPrice").Content = $"{good.price:N0}";

        bool isSoldOut = LeftOf(good)?.Left < 1, isCheaper = good.discount is not (0 or NoDiscount);
        Need("OldPrice").Active = isCheaper;
        Need("LabelDiscount").Active = isCheaper && !isSoldOut;
        if (isCheaper)
        {
            Need<Text>("OldPrice").Content = LabelTool.Strikethrough($"{good.price * NoDiscount / good.discount:N0}");
            Need<Text>("LabelDiscount/Text").Content = UtilTools.FormatWith(
                TextManager.GetUIString("PayShoppingPanel_Discount"), 100 - good.discount);
        }
        Need("NewTip").Active = good.newGoods == 1;
        Need("MaskNoGoods").Active = isSoldOut;
        Need("SelectedImg").Active = isChosen;
        Need<Text>("LeftNum").Content = StockOf(good);
        ShowTime(good, isParcel, refresh);
        BindButton(Node.GetComponent<Button>(), () => look(good), ButtonAniType.none);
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
        label.Node.Active = now < good.onTime || isParcel && good.offTime - now < LongTime * s_day;
        if (now < good.onTime)
            CountDown.Until(label, good.onTime, static left => Words("PayShoppingPanel_On", left), refresh);
        else if (label.Node.Active)
            CountDown.Until(label, good.offTime, static left => Words("PayShoppingPanel_Off", left), refresh);
    }

    private static string Words(string key, int seconds) => UtilTools.FormatWith(TextManager.GetUIString(key), GetShopLeft(seconds));

    /// <summary>Days and hours, or hours and minutes.</summary>
    internal static string GetShopLeft(long seconds)
    {
        TimeSpan time = TimeSpan.FromSeconds(seconds);
        return time.Days > 0 ? $"{time.Days}{Unit("PayShoppingPanel_Day")}{time.Hours}{Unit("PayShoppingPanel_Hour")}"
            : $"{time.Hours}{Unit("PayShoppingPanel_Hour")}{time.Minutes}{Unit("PayShoppingPanel_minute")}";

        static string Unit(string key) => TextManager.GetUIString(key);
    }
}
