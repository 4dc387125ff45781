using Orrin.Client.Features.Partners;

namespace Orrin.Client.MainView;

// The partner at the role's side, and what would add to its power.
public partial class PlayerMainPanel
{
    public void InitFollowRole(PartnerDataViewObjectItem? partner) => Unbuilt.Here();

    public void OpenPowerTip() => Unbuilt.Here();

    private void InitFollowPanel() => Unbuilt.Here(hiding: [Need("Role")]);

    private void InitPowerTip() => Unbuilt.Here();
}
