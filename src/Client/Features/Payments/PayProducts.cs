using System.IO;
using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using PayShopItem = Orrin.Client.Messages.MessageDefine.PayShopItem;

namespace Orrin.Client.Features;

/// <summary>The products for real money, and the steps from an order to its payment. The server delivers what was bought.</summary>
public sealed class PayProducts : RoleFeature
{
    private const int LargePackVipLevel = 6;

    /// <summary>Packs that Android only shows to players with a high VIP level.</summary>
    private static readonly string[] s_largePacks = ["com.vururodidi.orrin.1888.1", "com.vururodidi.orrin.3888.1"];

    /// <summary>Gold, the cheapest first.</summary>
    public readonly List<PayShopItem> payShopsInfo = [];

    /// <summary>Packs that can be bought each day.</summary>
    public readonly List<PayShopItem> payDailyInfo = [];

    /// <summary>Cards that give an award every day.</summary>
    public readonly List<PayShopItem> payShopCardList = [];

    /// <summary>All products of these lists, by their ids.</summary>
    public readonly Dictionary<string, PayShopItem> payShopTotalList = [];

    /// <summary>Raised when the products are known, and when one of them was bought.</summary>
    public Listeners<PayProducts> Changed { get; } = new();

    /// <summary>Raised with the id of a product that was paid.</summary>
    public Listeners<string> Bought { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCTS_RSP, OnMsgGetShopProducts);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCT_ORDER_RSP, OnMsgOrderCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCT_RECIVE_NOT, OnMsgBugSuccessCallBack);
    }

    /// <summary>Requests an order from the server, and shows a countdown until it arrives.</summary>
    public static void OnLogicPayOrder(string productId, PayType type)
    {
        PlatformUtils.StartCountdown();
        Session.Get<PendingOrders>().Count++;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PAY_PRODUCT_ORDER_REQ,
            productId, PayManager.mToken, $"{type}");
    }

    /// <summary>
    /// The parameters for the payment, from a field of the order: the text before the last comma or, if it has braces, only the part with
    /// them.
    /// </summary>
    internal static string? GetParamDict(string field)
    {
        int end = field.LastIndexOf(',');
        if (end <= 0)
            return null;
        string text = field[..end];
        int open = text.IndexOf('{');
        for (int i = Math.Max(open, 0), depth = 0; open >= 0 && i < text.Length; i++)
        {
            depth += text[i] switch { '{' => 1, '}' => -1, _ => 0 };
            if (depth == 0)
                return text[open..(i + 1)];
        }
        return text;
    }

    private void OnMsgGetShopProducts(MessageValues message)
    {
        payShopsInfo.Clear();
        payDailyInfo.Clear();
        payShopCardList.Clear();
        payShopTotalList.Clear();
        foreach (PayShopItem product in message.List(() => ReadProduct(message)))
            if (ListOf(product.productId) is { } list)
            {
                list.Add(product);
                payShopTotalList.TryAdd(product.productId, product);
            }
        payShopsInfo.Sort(static (one, other) => one.itemPrice.CompareTo(other.itemPrice));
        payDailyInfo.Sort(static (one, other) => one.itemPrice.CompareTo(other.itemPrice));
        PayManager.RequestIAPProducts([.. payShopsInfo.Concat(payShopCardList).Select(static product => product.productId)]);
        PlatformUtils.RequestCheckOrders();
        Changed.Raise(this);
    }

    private static PayShopItem ReadProduct(MessageValues message) => new()
    {
        productId = message.Text(),
        itemPrice = message.Float(),
        totalBuyNum = message.Int(),
        allNum = message.Int(),
        curBuyNum = message.Int(),
        subItems = ConvertItems(message.Text()),
        giveItems = ConvertItems(message.Text()),
        firstItems = ConvertItems(message.Text()),
    };

    private static List<PackDataViewBaseItem> ConvertItems(string award) => award.Length > 0 ? AwardManager.ConvertToList(award) : [];

    /// <summary>The list to which a product belongs; null if the game or this device doesn't show it.</summary>
    private List<PayShopItem>? ListOf(string id)
        => TemplateManager.GetTemplateData<CardClientData>()?.Find(id) is not null ? payShopCardList
            : TemplateManager.GetTemplateData<PayShopClientData>()?.Find(id) is not { } row || !IsForDevice(row) ? null
            : row.IsItem == 1 ? payDailyInfo : payShopsInfo;

    private bool IsForDevice(PayShopClientTpl row)
        => OperatingSystem.IsAndroid() ? row.AndroidShow != 0 && (Role.VipLevel >= LargePackVipLevel || !s_largePacks.Contains(row.ID))
            : !OperatingSystem.IsIOS() || row.IosShow != 0;

    /// <summary>Answers without an order of the player are ignored, so that the server alone can't start a payment.</summary>
    private void OnMsgOrderCallBack(MessageValues message)
    {
        PendingOrders pending = Session.Get<PendingOrders>();
        if (pending.Count == 0)
            return;
        pending.Count--;
        PlatformUtils.EndCountdown();
        var result = (EmPayOrderResult)message.Int();
        if (result == EmPayOrderResult.EM_PAY_ORDER_RESULT_PAYED)
            ShowMessage("RechargePanel_Success");
        else if (result != EmPayOrderResult.EM_PAY_ORDER_RESULT_SUCEED
            || !Pay(order: message.Text(), productId: message.Text(), GetParamDict(message.Text())))
            ShowMessage("RechargePanel_Cancel");
    }

    /// <summary>
    /// Passes an order to the platform. False if the product isn't sold here, or if the order can't be saved on the device.
    /// </summary>
    private bool Pay(string order, string productId, string? parameters)
    {
        if (!payShopTotalList.TryGetValue(productId, out PayShopItem? product))
            return false;
        PayType type = HasMethod("Alipay") ? PayType.ALIPAY : HasMethod("Wxpay") ? PayType.WECHAT : PayType.DEVELOP;
        try
        {
            PlatformUtils.PayOrder(
                order, productId, productId, product.itemPrice, 1, Role.TextOf(ObjPropDefine.PropUid),
                Role.Name, Config.mCurServerInfo?.serverId ?? "", Config.mCurServerInfo?.Name ?? "", $"{Config.gameId}", $"{type}",
                new Dictionary<string, object?> { ["orderInfo"] = parameters },
                new Dictionary<string, object?>
                {
                    ["envId"] = PlayerInfoData.shopConfigInfo?["envId"],
                    ["area"] = PlayerInfoData.GetAreaList()?.ToJsonString(),
                });
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The player must not pay for an order that this device can't save.
            LogSystem.LogWarning("No order can be kept: ", error.Message);
            return false;
        }

        bool HasMethod(string method) =>
            GameConfigManager.GetStrVal(method) is { Length: > 0 } name && parameters?.Contains(name, StringComparison.Ordinal) == true;
    }

    private void OnMsgBugSuccessCallBack(MessageValues message)
    {
        (string productId, string order) = (message.Text(), message.Text());
        if (payShopTotalList.TryGetValue(productId, out PayShopItem? product))
        {
            product.curBuyNum++;
            product.allNum++;
        }
        PlatformUtils.ClosePageMessage(order);
        SystemText.ShowNoneSystemText(TextManager.GetString("PaySuccess_And_GetAwards"), isSystem: true);
        Bought.Raise(productId);
        Changed.Raise(this);
        // This comes last, because it fails if the disk is full.
        PlatformUtils.UpdateOrderId(order);
        LogSystem.Log("Save LocalOrder Success!");
    }

    private static void ShowMessage(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), isSystem: true);

    private sealed class PendingOrders
    {
        public int Count { get; set; }
    }
}
