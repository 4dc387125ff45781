using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>Sells gold for real money.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.Charge, "PayShopping_Charge", TabName = "RechargeTab", NodePath = "RechargeMiddle")]
public sealed class ChargePage : Page
{
    protected internal override bool IsAvailable(CRoleObject role) => role.Get<Purse>().OpenCharge;

    protected override void OnInit() => CreateRowPool<PayGoldItem>(Need("PayGoldItem"));

    protected override void OnRole(CRoleObject role)
    {
        role.Get<PayProducts>().Changed.Add(this, LoadPanel);
        LoadPanel(role.Get<PayProducts>());
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("PayScrollView"));

    private void LoadPanel(PayProducts products)
    {
        if (IsOpened)
            ShowRowsFromStart<PayGoldItem>(Need<RecyclingList>("PayScrollView"), products.payShopsInfo.Count,
                (cell, index) => cell.Show(products.payShopsInfo[index]));
    }
}
