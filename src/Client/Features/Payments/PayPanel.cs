using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>Sells the cards by themselves.</summary>
public sealed class PayPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        CreateRowPool<PayGoldItem>(Need("PayGoldItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<PayProducts>().Changed.Add(this, LoadPanel);
        LoadPanel(role.Get<PayProducts>());
    }

    private void LoadPanel(PayProducts products) => ShowRowsFromStart<PayGoldItem>(
        Need<RecyclingList>("PayScrollView"), products.payShopCardList.Count, (cell, index) => cell.Show(products.payShopCardList[index]));
}

/// <summary>Asks how a product shall be paid, where there are several ways.</summary>
public sealed class PayTypePanel : PanelLogic
{
    private NodeCopies _ways = null!;

    [OpenWith]
    public void Offer(string productId) =>
        _ways.Show([.. (TemplateManager.GetTemplateData<PayTypeData>()?.GetAll() ?? []).OrderBy(static way => way.ID)], (node, way) =>
        {
            node.Find("PayIcon")!.GetComponent<UISprite>()!.spriteName = way.Icon;
            node.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString(way.Desc);
            BindButton(node.GetComponent<Button>(), () =>
            {
                PayProducts.OnLogicPayOrder(productId, (PayType)way.Type);
                HideSelf();
            });
        });

    protected override void OnInit()
    {
        _ways = new(Need("BaseItem"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
    }
}
