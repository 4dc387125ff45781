using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>Leads to money that the player gets back.</summary>
public sealed class RebateButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => Show();

    public void Show() => Need("ChargePayBack").Active = Payments.payRebateType != PayRebateType.NONE;
}
