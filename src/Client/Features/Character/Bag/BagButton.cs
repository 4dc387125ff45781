using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>Warns beside the bag's button when hardly any room is left.</summary>
public sealed class BagButton : MainBlock
{
    protected internal override void OnInit() => Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowHowFull());

    protected internal override void OnReady(CRoleObject role)
    {
        ShowHowFull();
        role.Get<FastUse>().ShowOffers();
    }

    private void ShowHowFull() => Need("BagTip").Active = FastUse.IsBagNearlyFull;
}
