using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Units;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The details of the selected good: its description, the number to buy or sell, and the price.</summary>
[Layout("PayShoppingPanel/Detail")]
public sealed class GoodsDetail : SubPanelLogic
{
    private QuantityPicker _number = null!;
    private NormalItem? _cell;
    private ModelUIFactory.UIModelInfo? _model;
    private FashionMainTpl? _triedOn;
    private int _modelVersion;

    /// <summary>For goods that the player sells: the silver for each. 0 for goods to buy.</summary>
    private long _sellPrice;

    public int Count => _number.Value;

    public bool CanPay => _number.CanPay;

    /// <param name="confirm">Called when the player has chosen a number and clicked the button.</param>
    public void Init(Action confirm)
    {
        _number = Need("Amount").GetOrAddComponent<QuantityPicker>();
        _number.Init(count =>
        {
            Need<Button>("ShopBuyBtn").Usable = count > 0;
            ShowSellPrice();
        });
        BindButton(Need<Button>("ShopBuyBtn"), confirm, coolTime: 0.3f);
        ShowNothing("");
    }

    /// <summary>The description of an item; empty if there is none.</summary>
    public static string DescriptionOf(string item) =>
        TextManager.GetPropsString($"{item}_desc") is var text && text != $"{item}_desc" ? text : "";

    /// <summary>Shows a text instead of a good.</summary>
    public void ShowNothing(string reason)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (false, true);
        Need<Text>("Nothing").Content = reason;
        RemoveModel();
    }

    /// <param name="details">A short text next to the icon.</param>
    public void Show(ItemInfo? item, string name, string description, string details)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (true, false);
        NormalItem.Show(ref _cell, Need("Place"), new() { itemInfo = item, showTip = true });
        (Need<Text>("SelectedName").Content, Need<Text>("SelectedDesc").Content, Need<Text>("Facts").Content) =
            (name, description, details);
    }

    /// <summary>Shows the price and the stock.</summary>
    /// <param name="remaining">How many can still be bought; null for no limit.</param>
    /// <param name="stock">A text about the stock.</param>
    /// <param name="unavailableText">The text in place of the button if the good can't be bought; null if it can.</param>
    public void Offer(CapitalType currency, long price, int? remaining, string stock, string button, string? unavailableText = null)
    {
        _sellPrice = 0;
        _number.SetPrices(Need("Cost"), (currency, price));
        Offer(remaining, stock, button, unavailableText);
    }

    private void Offer(int? remaining, string stock, string button, string? unavailableText)
    {
        int max = Math.Clamp(remaining ?? Limits.PurchaseCount, 0, Limits.PurchaseCount);
        _number.SetRange(Math.Min(1, max), max);
        Need<Text>("CanSellText").Content = stock;
        Need<Text>("ShopBuyBtn/Text").Content = button;
        (Need("ShopBuyBtn").Active, Need("NoBuyBtn").Active) = (unavailableText is null, unavailableText is not null);
        Need<Text>("NoBuyBtn/Text").Content = unavailableText ?? "";
        Need<Button>("NoBuyBtn").Usable = false;
    }

    /// <summary>Shows the silver that the player gets for selling.</summary>
    public void OfferSale(long sellPrice, int max, string demand, string button)
    {
        _sellPrice = sellPrice;
        _number.SetPrices(Need("Cost"));
        Offer(max, demand, button, unavailableText: null);
        ShowSellPrice();
    }

    public void Choose(int count) => _number.Choose(count);

    /// <summary>Shows the role with a dress or a weapon; null shows the description again.</summary>
    public void TryOn(FashionMainTpl? fashion)
    {
        (Need("About").Active, Need("Amount").Active, Need("ModelTexture").Active) =
            (fashion is null, fashion is null, fashion is not null);
        if (fashion is null)
            RemoveModel();
        else if (fashion != _triedOn)
            LoadModel(fashion, _modelVersion);
    }

    protected override void OnHide() => Clear();

    protected override void OnClose() => Clear();

    public void Clear()
    {
        RemoveModel();
        NormalItem.Recycle(ref _cell);
    }

    private void LoadModel(FashionMainTpl fashion, int version)
    {
        bool isLoading = _triedOn is not null && _model is null;
        _triedOn = fashion;
        if (isLoading || ObjectManager.mRole is not { } role)
            return;
        string model = FashionMainData.GetModelStr(fashion, role.sex);
        bool isWeapon = fashion.Type == (int)FashionType.FASHION_TYPE_WEAPON;
        var appearance = RoleModel.Of(role);
        if (isWeapon)
            appearance.weapenModel = model;
        else
            appearance.clothModel = model;
        RawImage picture = Need<RawImage>("ModelTexture");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Shop", picture, picture.Node, appearance, lastInfo: _model, callback: info =>
        {
            if (version != _modelVersion)
            {
                ModelUIFactory.DestroryAllModel(info);
                return;
            }
            _model = info;
            if (_triedOn != fashion)
                LoadModel(_triedOn!, version);
        });
    }

    private void ShowSellPrice()
    {
        if (_sellPrice == 0)
            return;
        Need("Cost/First").Active = true;
        Need<UISprite>("Cost/First/Icon").spriteName = Purse.GetCapitalIcon(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("Cost/First/Num").Content = (_sellPrice * Count).ToString("N0", CultureInfo.InvariantCulture);
    }

    private void RemoveModel()
    {
        _modelVersion++;
        _triedOn = null;
        ModelUIFactory.DestroyAndClear(ref _model);
        Need<RawImage>("ModelTexture").Color = Color.White with { A = 0 };
    }
}
