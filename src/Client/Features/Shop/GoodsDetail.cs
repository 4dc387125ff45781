using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Units;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The details of the selected good: its description, the number to buy, and the price.</summary>
[Layout("PayShoppingPanel/Detail")]
public sealed class GoodsDetail : SubPanelLogic
{
    private QuantityPicker _number = null!;
    private NormalItem? _cell;
    private ModelUIFactory.UIModelInfo? _model;
    private FashionMainTpl? _worn;
    private int _openings;

    /// <summary>For goods that the player sells: the silver he gets for each. 0 if he buys.</summary>
    private long _gain;

    public int Count => _number.Value;

    public bool CanPay => _number.CanPay;

    /// <param name="confirm">Called when the player has chosen a number and pressed the button.</param>
    public void Init(Action confirm)
    {
        _number = Need("Amount").GetOrAddComponent<QuantityPicker>();
        _number.Init(count =>
        {
            Need<Button>("ShopBuyBtn").Usable = count > 0;
            ShowGain();
        });
        BindButton(Need<Button>("ShopBuyBtn"), confirm, coolTime: 0.3f);
        Empty("");
    }

    /// <summary>The description of an item; empty for items that need none.</summary>
    public static string AboutOf(string item) =>
        TextManager.GetPropsString($"{item}_desc") is var text && text != $"{item}_desc" ? text : "";

    /// <summary>Shows that nothing is selected.</summary>
    public void Empty(string why)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (false, true);
        Need<Text>("Nothing").Content = why;
        TakeOff();
    }

    /// <summary>Shows the description of a good.</summary>
    /// <param name="facts">Two short lines next to the picture.</param>
    public void Show(ItemInfo? item, string name, string about, string facts)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (true, false);
        NormalItem.Show(ref _cell, Need("Place"), new() { itemInfo = item, showTip = true });
        (Need<Text>("SelectedName").Content, Need<Text>("SelectedDesc").Content, Need<Text>("Facts").Content) = (name, about, facts);
    }

    /// <summary>Shows the price and the stock.</summary>
    /// <param name="left">How many can still be bought; null for no limit.</param>
    /// <param name="stock">A text about the stock.</param>
    /// <param name="whyNot">A text that replaces the button if the good can't be bought.</param>
    public void Offer(CapitalType currency, long price, int? left, string stock, string button, string? whyNot = null)
    {
        _gain = 0;
        _number.SetPrices(Need("Cost"), (currency, price));
        Offer(left, stock, button, whyNot);
    }

    private void Offer(int? left, string stock, string button, string? whyNot)
    {
        int most = Math.Clamp(left ?? Limits.PurchaseCount, 0, Limits.PurchaseCount);
        _number.SetRange(Math.Min(1, most), most);
        Need<Text>("CanSellText").Content = stock;
        Need<Text>("ShopBuyBtn/Text").Content = button;
        (Need("ShopBuyBtn").Active, Need("NoBuyBtn").Active) = (whyNot is null, whyNot is not null);
        Need<Text>("NoBuyBtn/Text").Content = whyNot ?? "";
        Need<Button>("NoBuyBtn").Usable = false;
    }

    /// <summary>Shows the price that the player gets if he sells.</summary>
    public void OfferFor(long gain, int most, string wanted, string button)
    {
        _gain = gain;
        _number.SetPrices(Need("Cost"));
        Offer(most, wanted, button, whyNot: null);
        ShowGain();
    }

    public void Choose(int count) => _number.Choose(count);

    /// <summary>
    /// Shows the role in a dress or with a weapon; null shows the description again. If another one is selected while it loads, the last
    /// one counts.
    /// </summary>
    public void TryOn(FashionMainTpl? fashion)
    {
        (Need("About").Active, Need("Amount").Active, Need("ModelTexture").Active) =
            (fashion is null, fashion is null, fashion is not null);
        if (fashion is null)
            TakeOff();
        else if (fashion != _worn)
            PutOn(fashion, _openings);
    }

    protected override void OnHide() => Clear();

    protected override void OnClose() => Clear();

    public void Clear()
    {
        TakeOff();
        NormalItem.Recycle(ref _cell);
    }

    private void PutOn(FashionMainTpl fashion, int opening)
    {
        bool waits = _worn is not null && _model is null;
        _worn = fashion;
        if (waits || ObjectManager.mRole is not { } role)
            return;
        string model = FashionMainData.GetModelStr(fashion, role.sex);
        bool isWeapon = fashion.Type == (int)FashionType.FASHION_TYPE_WEAPON;
        var look = RoleModel.Of(role);
        if (isWeapon)
            look.weapenModel = model;
        else
            look.clothModel = model;
        RawImage picture = Need<RawImage>("ModelTexture");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Shop", picture, picture.Node, look, lastInfo: _model, callback: info =>
        {
            if (opening != _openings)
            {
                ModelUIFactory.DestroryAllModel(info);
                return;
            }
            _model = info;
            if (_worn != fashion)
                PutOn(_worn!, opening);
        });
    }

    private void ShowGain()
    {
        if (_gain == 0)
            return;
        Need("Cost/First").Active = true;
        Need<UISprite>("Cost/First/Icon").spriteName = Purse.GetCapitalIcon(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("Cost/First/Num").Content = (_gain * Count).ToString("N0", CultureInfo.InvariantCulture);
    }

    private void TakeOff()
    {
        _openings++;
        _worn = null;
        ModelUIFactory.DestroyAndClear(ref _model);
        Need<RawImage>("ModelTexture").Color = Color.White with { A = 0 };
    }
}
