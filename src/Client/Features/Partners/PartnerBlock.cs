using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The partner at the role's side, and what would add to its power.</summary>
public sealed class PartnerBlock : MainBlock
{
    protected internal override void OnInit()
    {
        InitFollowPanel();
        InitPowerTip();
    }

    protected internal override void OnReady(CRoleObject role)
    {
        InitFollowRole(role.Get<Companions>().OnFightPartnerVo);
        OpenPowerTip();
    }

    public void InitFollowRole(PartnerDataViewObjectItem? partner) => Unbuilt.Here();

    public void OpenPowerTip() => Unbuilt.Here();

    private void InitFollowPanel() => Unbuilt.Here(hiding: [Need("Role")]);

    private void InitPowerTip() => Unbuilt.Here();
}
