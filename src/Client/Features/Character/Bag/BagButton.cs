using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>Shows a warning at the bag's button while the bag is nearly full.</summary>
public sealed class BagButton : MainBlock
{
    protected internal override void OnInit() => Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowWarning());

    protected internal override void OnReady(CRoleObject role)
    {
        ShowWarning();
        role.Get<FastUse>().ShowOffers();
    }

    private void ShowWarning() => Need("BagTip").Active = FastUse.IsBagNearlyFull;
}
