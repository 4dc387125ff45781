using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>Sells gold for real money.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.Charge, "PayShopping_Charge", Tab = "RechargeTab", At = "RechargeMiddle")]
public sealed class ChargePage : Page
{
    private const string Cells = "Prefab_PayGoldItem_Shop";

    protected internal override bool IsThere(CRoleObject role) => role.Get<Purse>().OpenCharge;

    protected override void OnInit() => UIManager.CreateUIPrefabPool<PayGoldItem>(Cells, Need("PayGoldItem"));

    protected override void OnRole(CRoleObject role)
    {
        role.Get<PayProducts>().Changed.Add(this, LoadPanel);
        LoadPanel(role.Get<PayProducts>());
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("PayScrollView"));

    protected override void OnClose()
    {
        OnHide();
        UIManager.DestroyPrefabPool(Cells);
    }

    private void LoadPanel(PayProducts products)
    {
        if (IsOpened)
            LoopScrollManager.Start<PayGoldItem>(Need<RecyclingList>("PayScrollView"), products.payShopsInfo.Count, Cells, (cell, index) => cell.Show(products.payShopsInfo[index]));
    }
}
