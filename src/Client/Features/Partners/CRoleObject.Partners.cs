using Orrin.Client.Features.Partners;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    private PartnerDataViewObjectItem? onFightPartnerVo;

    /// <summary>The partner that fights beside the role; null when none does.</summary>
    public PartnerDataViewObjectItem? OnFightPartnerVo => onFightPartnerVo ??= GetOnFightPartner();

    private void PartnerInit() => Unbuilt.Here();

    /// <summary>Forgets who waits for news of the partners.</summary>
    private void RoleClear() => Unbuilt.Here();

    private PartnerDataViewObjectItem? GetOnFightPartner() => Unbuilt.Here<PartnerDataViewObjectItem?>(null);
}
