using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners, and the one at the role's side.</summary>
public sealed partial class Companions : RoleFeature
{
    internal const string Work = "Work";
    internal const string WorkCD = "WorkCD";

    private const string CommonCooldownTimer = "PartnerStateCDDelay";
    private const string RestTimer = "PartnerWorkCD";

    public readonly PartnerRecordDate partnerRecordDate = new();
    public readonly PartnerArrayRecordData partnerArrayRecordData = new();
    public readonly PartnerHelpRecordData partnerHelpRecordData = new();
    public readonly PartnerBondRecordData partnerBondRecordData = new();

    /// <summary>The partner that walks with the role, or the last one that did.</summary>
    public CNpcObject? mPartner;

    private readonly HashSet<string> _resting = [];
    private int _stateCdTotal;

    /// <summary>Raised when a property of a partner has changed.</summary>
    public Listeners<(string Property, string PartnerId)> onPropertyChangeFunc { get; } = new();

    /// <summary>Raised for a new partner, and for each partner when the role enters a scene.</summary>
    public Listeners<PartnerDataViewObjectItem> onViewAddFunc { get; } = new();

    /// <summary>Raised each second for each resting partner, with the seconds left; the last time with 0.</summary>
    public Listeners<(string PartnerId, int Seconds)> fightTimeFunc { get; } = new();

    // Raised for the talent slots, by partner and row.
    public Listeners<(string PartnerId, int Row)> partnerGiftRecordAdd { get; } = new();
    public Listeners<(string PartnerId, int Row)> partnerGiftRecordRemove { get; } = new();
    public Listeners<(string PartnerId, int Row)> partnerGiftRecordChange { get; } = new();

    /// <summary>
    /// Raised each second of the common cooldown, during which no partner can be sent into a fight, with the seconds left.
    /// </summary>
    public Listeners<int> partnerStateCD { get; } = new();

    /// <summary>Raised when the fighting partner or its skill may have changed; null when no partner fights.</summary>
    public Listeners<PartnerDataViewObjectItem?> FighterChanged { get; } = new();

    /// <summary>The partner that fights beside the role; null when none does.</summary>
    public PartnerDataViewObjectItem? OnFightPartnerVo =>
        Owned.Values.FirstOrDefault(static partner => partner.fightState == PartnerWorkState.InFight);

    /// <summary>The seconds left of the common cooldown.</summary>
    public int PartnerStateCDValue { get; private set; }

    internal static OrderedDictionary<string, PartnerDataViewObjectItem> Owned => Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject;

    private static PartnerSkillDataView SkillsOfPartners => Instance.Get<PartnerSkillDataView>()!;

    public override void OnEnter()
    {
        s_isSearchingGifts = false;
        Mirror(Instance.Get<PartnerDataView>()!);
        Mirror(Instance.Get<PartnerSkillDataView>()!);
        Mirror(partnerRecordDate);
        Mirror(partnerArrayRecordData);
        Mirror(partnerHelpRecordData);
        Mirror(partnerBondRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PET, OnPartnerMessageCallback);
        SkillsOfPartners.onSkillInfoChangedFunc.Add(this, OnPartnerSkillChange);
        TimerManager.AddTimerRepeat(RestTimer, 1, _ => WorkCDTimer());
    }

    public override void OnReady()
    {
        // This object is new in each scene. It has to find partners that still rest, even if the server doesn't send them again.
        foreach (PartnerDataViewObjectItem partner in Owned.Values)
            TrackRest(partner);
        OnFighterChanged();
    }

    public override void OnLeave()
    {
        TimerManager.Destroy(RestTimer);
        TimerManager.Destroy(CommonCooldownTimer);
    }

    /// <summary>How often partners can still be visited by card today.</summary>
    public static int CardVisitsLeft =>
        GameConfigManager.GetIntVal("PartnerVipVisitMaxTimes") - (ObjectManager.mRole?.IntOf(ObjPropDefine.CardVisitNum, 0) ?? 0);

    public void SetMyPartner(CNpcObject partner) => mPartner = partner;

    /// <summary>The skill that the partner at the role's side grants the role; empty if there is none.</summary>
    public string GetFightPartnerAwakeSkill() =>
        OnFightPartnerVo?.GetPetMainTpl() is { } fighter && SkillsOfPartners.GetPartnerSkillLevel(fighter.AwakenSkill) > 0
            ? fighter.AwakenSkill
            : "";

    public string GetPartnerSkillIcon(string skillId) => PartnerTexts.GetPartnerSkillIcon(skillId);

    public PartnerDataViewObjectItem? GetViewPartnerInfoByID(string partnerID) => Owned.GetValueOrDefault(partnerID);

    /// <summary>Whether a partner is rested and could fight.</summary>
    public bool HasPartnerCanFight() => Owned.Values.Any(static partner =>
        partner is { fightState: PartnerWorkState.NotInFight, cdRemainSeconds: 0 } && partner.GetPetMainTpl() is not null);

    /// <summary>The id of the partner whose rest ends first, or an empty text when none rests.</summary>
    public string GetMinCDPartnerID() =>
        Owned.Values.Where(static partner => partner.cdRemainSeconds > 0).MinBy(static partner => partner.cdRemainSeconds)?.partnerID ?? "";

    /// <summary>Minutes and seconds, as "01:15".</summary>
    public static string ConvertToSecondsForPartner(int count) => $"{count / 60:D2}:{count % 60:D2}";

    /// <summary>The part of the common cooldown that is left, from 0 to 1.</summary>
    public float GetCurPartnerStateCD() => PartnerStateCDValue < 1 ? 0 : (float)PartnerStateCDValue / _stateCdTotal;

    /// <summary>The id of the first partner that has this skill, or an empty text.</summary>
    public static string GetSkillBelongPartner(string partnerSkillID) =>
        TemplateManager.GetTemplateData<PartnerMainData>()?.GetPartnerMainTpls()
            .FirstOrDefault(partner => partner.skillArray.Contains(partnerSkillID))?.partnerID ?? "";

    public static bool CheckLevelStepCondition(PartnerDataViewObjectItem? petVo) => petVo is not null
        && TemplateManager.GetTemplateData<PartnerOrderData>()
            ?.GetStepsInfoByIDAndStepsLevel(petVo.partnerID, petVo.stepLevel + 1) is { } next
        && petVo.level >= next.needPetLevel;

    public static bool CheckCurPartnerInBond(string curRoleID, string bondID) =>
        TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondInfoByBondID(bondID)?.bondPetArray.Contains(curRoleID) == true;

    internal void OnPartnerViewAddObject(PartnerDataViewObjectItem partner)
    {
        if (partner.fightState == PartnerWorkState.InFight)
            OnFighterChanged();
        TrackRest(partner);
        onViewAddFunc.Raise(partner);
    }

    internal void OnPartnerViewRemoveObject(PartnerDataViewObjectItem partner)
    {
        if (partner.fightState == PartnerWorkState.InFight)
            OnFighterChanged();
    }

    internal void OnPartnerPropChange(string name, string partnerID)
    {
        if (name is Work or WorkCD)
        {
            TrackRest(Owned[partnerID]);
            OnFighterChanged();
        }
        onPropertyChangeFunc.Raise((name, partnerID));
    }

    private void OnFighterChanged()
    {
        if (OnFightPartnerVo is { } fighter)
            OnLogicQueryPartnerSkill(fighter.partnerID);
        FighterChanged.Raise(OnFightPartnerVo);
    }

    private void OnPartnerSkillChange((string Id, int Level) skill)
    {
        if (OnFightPartnerVo is { } fighter && fighter.GetPetMainTpl()?.AwakenSkill == skill.Id)
            FighterChanged.Raise(fighter);
    }

    /// <summary>Counts down a partner's rest, if there is one.</summary>
    private void TrackRest(PartnerDataViewObjectItem partner)
    {
        if (partner.cdRemainSeconds > 0)
            _resting.Add(partner.partnerID);
    }

    private void WorkCDTimer()
    {
        foreach (string id in _resting.ToArray())
        {
            int left = (int)(GetViewPartnerInfoByID(id)?.cdRemainSeconds ?? 0);
            if (left == 0)
                _resting.Remove(id);
            fightTimeFunc.Raise((id, left));
        }
    }

    private void OnPartnerStateCDChange(int cdTime)
    {
        (PartnerStateCDValue, _stateCdTotal) = (cdTime, cdTime);
        TimerManager.AddTimerCount(CommonCooldownTimer, cdTime, (left, _) =>
        {
            PartnerStateCDValue = left;
            if (left > 0)
                partnerStateCD.Raise(left);
        });
        partnerStateCD.Raise(cdTime);
    }
}
