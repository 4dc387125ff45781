using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Units;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The good that the player looks at in a shop: what it is, how many he wants, what they cost.</summary>
[Layout("PayShoppingPanel/Detail")]
public sealed class GoodsDetail : SubPanelLogic
{
    private QuantityPicker _number = null!;
    private NormalItem? _cell;
    private ModelUIFactory.UIModelInfo? _model;
    private FashionMainTpl? _worn;
    private int _openings;

    /// <summary>What the player gets for one, in trade silver; 0 where he pays.</summary>
    private long _gain;

    public int Count => _number.Value;

    public bool CanPay => _number.CanPay;

    /// <param name="confirm">The player has chosen how many.</param>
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

    /// <summary>What is told of an item; nothing of those that speak for themselves.</summary>
    public static string AboutOf(string item) =>
        TextManager.GetPropsString($"{item}_desc") is var text && text != $"{item}_desc" ? text : "";

    /// <summary>Nothing is chosen.</summary>
    public void Empty(string why)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (false, true);
        Need<Text>("Nothing").Content = why;
        TakeOff();
    }

    /// <summary>Shows what a good is.</summary>
    /// <param name="facts">Two short lines beside its picture.</param>
    public void Show(ItemInfo? item, string name, string about, string facts)
    {
        (Need("Panel").Active, Need("Nothing").Active) = (true, false);
        NormalItem.Show(ref _cell, Need("Place"), new() { itemInfo = item, showTip = true });
        (Need<Text>("SelectedName").Content, Need<Text>("SelectedDesc").Content, Need<Text>("Facts").Content) = (name, about, facts);
    }

    /// <summary>Shows what it costs, and how many there are.</summary>
    /// <param name="left">Null for any number.</param>
    /// <param name="stock">Says how many are left.</param>
    /// <param name="whyNot">Stands in place of the button when nothing can be bought.</param>
    public void Offer(CapitalType currency, long price, int? left, string stock, string button, string? whyNot = null)
    {
        _gain = 0;
        _number.SetPrices(Need("Cost"), (currency, price));
        Offer(left, stock, button, whyNot);
    }

    private void Offer(int? left, string stock, string button, string? whyNot)
    {
        int most = Math.Clamp(left ?? Limits.BoughtAtOnce, 0, Limits.BoughtAtOnce);
        _number.SetRange(Math.Min(1, most), most);
        Need<Text>("CanSellText").Content = stock;
        Need<Text>("ShopBuyBtn/Text").Content = button;
        (Need("ShopBuyBtn").Active, Need("NoBuyBtn").Active) = (whyNot is null, whyNot is not null);
        Need<Text>("NoBuyBtn/Text").Content = whyNot ?? "";
        Need<Button>("NoBuyBtn").Usable = false;
    }

    /// <summary>Shows what the player gets for something of his own.</summary>
    public void OfferFor(long gain, int most, string wanted, string button)
    {
        _gain = gain;
        _number.SetPrices(Need("Cost"));
        Offer(most, wanted, button, whyNot: null);
        ShowGain();
    }

    public void Choose(int count) => _number.Choose(count);

    /// <summary>
    /// Shows the role in some clothes, or with the look of a weapon; null shows the words again. While one loads another may be
    /// chosen: the last one counts.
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
        NormalItem.GiveBack(ref _cell);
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
        ModelUIFactory.GiveBack(ref _model);
        Need<RawImage>("ModelTexture").Color = Color.White with { A = 0 };
    }
}
