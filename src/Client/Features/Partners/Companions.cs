using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners, and the one at the role's side.</summary>
public sealed class Companions : RoleFeature
{
    public readonly PartnerRecordDate partnerRecordDate = new();
    public readonly PartnerArrayRecordData partnerArrayRecordData = new();
    public readonly PartnerHelpRecordData partnerHelpRecordData = new();
    public readonly PartnerBondRecordData partnerBondRecordData = new();

    /// <summary>The partner that walks with the role.</summary>
    public CNpcObject? mPartner;

    private PartnerDataViewObjectItem? onFightPartnerVo;

    /// <summary>The partner that fights beside the role; null when none does.</summary>
    public PartnerDataViewObjectItem? OnFightPartnerVo => onFightPartnerVo ??= GetOnFightPartner();

    public override void OnEnter()
    {
        Mirror(Instance.Get<PartnerDataView>()!);
        Mirror(Instance.Get<PartnerSkillDataView>()!);
        Mirror(partnerRecordDate);
        Mirror(partnerArrayRecordData);
        Mirror(partnerHelpRecordData);
        Mirror(partnerBondRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_PET, OnPartnerMessageCallback);
    }

    public override void OnReady() => PartnerInit();

    /// <summary>Its partner has come, or looks different now.</summary>
    public void SetMyPartner(CNpcObject partner) => Unbuilt.Here();

    /// <summary>The skill of the partner at the role's side; empty until it is learned.</summary>
    public string GetFightPartnerAwakeSkill() => Unbuilt.Here("");

    public string GetPartnerSkillIcon(string skillId) => Unbuilt.Here("");

    /// <summary>What a partner grants by itself, through its level, step and stars.</summary>
    public PropPackNew GetSelfPackageByPartnerInfo(PartnerDataViewObjectServerItem partner, PartnerAwakePropAdd awake, int awakeLevel) => Unbuilt.Here(new PropPackNew());

    private void PartnerInit() => Unbuilt.Here();

    private PartnerDataViewObjectItem? GetOnFightPartner() => Unbuilt.Here<PartnerDataViewObjectItem?>(null);

    private void OnPartnerMessageCallback(MessageValues read) => Unbuilt.Here();
}
