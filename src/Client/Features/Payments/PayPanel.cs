/*
 * Holds two steps of a purchase: a list of the cards on sale, and a choice of payment methods for
 * one product. The list follows PayProducts and is painted again when the products change; the
 * choice sends the order with the chosen type and closes.
 */
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>Sells only the cards.</summary>
public sealed class PayPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        CreateRowPool<PayGoldItem>(Need("PayGoldItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        // Products may already be known, so they are painted at once and not only at the next
        // change.
        role.Get<PayProducts>().Changed.Add(this, LoadPanel);
        LoadPanel(role.Get<PayProducts>());
    }

    private void LoadPanel(PayProducts products) => ShowRowsFromStart<PayGoldItem>(
        Need<RecyclingList>("PayScrollView"), products.payShopCardList.Count, (cell, index) => cell.Show(products.payShopCardList[index]));
}

/// <summary>Lets the player choose how to pay for a product.</summary>
public sealed class PayTypePanel : PanelLogic
{
    private NodeCopies _methods = null!;

    /// <summary>
    /// Needs _methods from OnInit. The rows are sorted by ID, and without template data there are
    /// none.
    /// </summary>
    [OpenWith]
    public void Offer(string productId) =>
        _methods.Show([.. (TemplateManager.GetTemplateData<PayTypeData>()?.GetAll() ?? []).OrderBy(static method => method.ID)],
            (node, method) =>
            {
                node.Find("PayIcon")!.GetComponent<UISprite>()!.spriteName = method.Icon;
                node.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString(method.Desc);
                // Each row's button keeps its own method and the product id of this call.
                BindButton(node.GetComponent<Button>(), () =>
                {
                    PayProducts.OnLogicPayOrder(productId, (PayType)method.Type);
                    HideSelf();
                });
            });

    protected override void OnInit()
    {
        _methods = new(Need("BaseItem"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
    }
}
