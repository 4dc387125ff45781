using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using PayGoodInfo = Orrin.Client.Messages.MessageDefine.PayGoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>The mall, which sells goods for gold.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.Shop, "PayShopping_Mall", TabName = "ShopTab", NodePath = "ShopMiddle")]
public sealed class MallPage : Page
{
    private NodeCopies _categories = null!;
    private GoodsDetail _detail = null!;
    private string _category = "";
    private string _chosen = "";

    private static Mall Mall => ObjectManager.mRole!.Get<Mall>();

    private List<PayGoodInfo> Goods => Mall.payGoodInfoDic.GetValueOrDefault(_category) ?? [];

    /// <summary>Selects a good or, if it isn't sold, a category.</summary>
    public void Choose(int category, string strId)
    {
        (_category, _chosen) = (Mall.shopTypeDic.GetValueOrDefault(category, ""), strId);
        ShowGoods(Mall);
    }

    protected override void OnInit()
    {
        _categories = new(Need("GiftsBtn"));
        _detail = Need("ItemDetail").GetOrAddComponent<GoodsDetail>();
        _detail.Init(Buy);
        CreateRowPool<MallCell>(Need("PropItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var mall = role.Get<Mall>();
        mall.payShoppingCallBack.Add(this, ShowGoods);
        mall.onMallBuySuccess.Add(this, OnBought);
        mall.OnQueryShops();
    }

    protected override void OnHide()
    {
        LoopScrollManager.Clear(Need<RecyclingList>("Goods"));
        _detail.Clear();
    }

    protected override void OnClose() => OnHide();

    private void ShowGoods(Mall mall)
    {
        if (!IsOpened)
            return;
        if (mall.Find(_chosen) is { } selected)
            _category = mall.shopTypeDic[selected.type];
        if (!mall.payGoodInfoDic.ContainsKey(_category))
            _category = mall.payGoodInfoDic.Keys.FirstOrDefault("");
        _categories.Show(mall.payGoodInfoDic.Keys, (node, category) =>
        {
            node.Find("Text")!.GetComponent<Text>()!.Content = TextManager.GetUIString(category);
            var button = node.GetComponent<Button>()!;
            button.IsChosen = category == _category;
            BindButton(button, () =>
            {
                (_category, _chosen) = (category, "");
                ShowGoods(mall);
            }, soundIndex: TabSound);
        });
        ShowRowsFromStart<MallCell>(Need<RecyclingList>("Goods"), Goods.Count,
            (cell, index) => cell.Show(Goods[index], Goods[index].strId == _chosen, Select, Refresh));
        if (Goods.Find(good => good.strId == _chosen) is { } chosen)
            ShowDetail(chosen);
        else if (Goods is [var first, ..])
            Select(first);
        else
            _detail.ShowNothing("");
    }

    private void Select(PayGoodInfo good)
    {
        _chosen = good.strId;
        Refresh();
        _detail.Choose(1);
    }

    private void Refresh()
    {
        LoopScrollManager.RefreshData(Need<RecyclingList>("Goods"));
        if (Goods.Find(good => good.strId == _chosen) is { } good)
            ShowDetail(good);
    }

    private void ShowDetail(PayGoodInfo good)
    {
        CRoleObject role = ObjectManager.mRole!;
        bool isLow = role.mLevel < good.level, isEarly = UtilTools.GetSconds() < good.onTime;
        string? unavailableText = isEarly ? "PayShoppingPanel_NoBuyBtn"
            : isLow ? "PayShoppingPanel_NoLevel"
            : Mall.IsInWardrobe(good.strId) ? "PayShoppingPanel_Owned"
            : null;
        string level = UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_Lv"), good.level);
        _detail.Show(
            UtilsProp.GetItemInfo(good.strId, 0), TextManager.GetNameString(good.strId),
            good.introduce.Length > 0 ? TextManager.GetUIString(good.introduce) : GoodsDetail.DescriptionOf(good.strId),
            good.level <= 1 ? "" : isLow ? LabelTool.RedString(level) : LabelTool.GreenString(level));
        _detail.Offer(
            CapitalType.CAPITAL_BIND_GOLD, good.price, MallCell.RemainingOf(good)?.Remaining, MallCell.StockText(good),
            TextManager.GetUIString("PayShoppingPanel_BuyBtn"),
            unavailableText is null ? null : TextManager.GetUIString(unavailableText));
        _detail.TryOn(Mall.FashionOf(good.strId));
    }

    private void Buy()
    {
        if (Goods.Find(good => good.strId == _chosen) is not { } good || _detail.Count < 1)
            return;
        int count = _detail.Count;
        var purse = ObjectManager.mRole!.Get<Purse>();
        if (_detail.CanPay)
            purse.CostGold((int)Math.Min(int.MaxValue, (long)good.price * count), () => Mall.OnLogicShopping(good.strId, count));
        else if (!purse.HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, (long)good.price * count))
            Purse.GotoPayShopPanel();
    }

    private void OnBought(Mall mall)
    {
        if (!IsOpened)
            return;
        Refresh();
        _detail.Choose(1);
    }
}
