using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's friendship with each partner.</summary>
public sealed class PartnerRecordDate()
    : RowRecordData<string, PartnerRecordItem>(DataViewRecordNameDefine.PartnerRecord, cols: 6, static row => row.GetString(0))
{
    public List<PartnerRecordItem> GetPartnerDataRecordList() => [.. datas.Values];

    public PartnerRecordItem? GetPartnerDataRecordItem(string partnerID) => GetValue(partnerID);

    /// <summary>The partner to whom a token belongs.</summary>
    public PartnerRecordItem? GetPartnerDatabyItemID(string itemID) =>
        datas.Values.FirstOrDefault(partner => partner.GetTpl()?.activeItemID == itemID);

    /// <summary>The index of the partner to whom a token belongs; the number of partners if there is none.</summary>
    public int GetPartnerRecordIndex(string itemID) => datas.Values.TakeWhile(partner => partner.GetTpl()?.activeItemID != itemID).Count();

    /// <summary>Whether a partner can fill a free slot for helpers.</summary>
    /// <param name="count">The number of free slots.</param>
    public bool GetCanHelpPartner(int count) => count > 0 && datas.Values.Any(IsFree);

    private static bool IsFree(PartnerRecordItem partner) => partner.state == PartnerState.PET_STATE_ACTIVATED
        && partner.GetTpl() != null
        && partner.GetPartnerVo()?.fightState == PartnerWorkState.NotInFight
        && ObjectManager.mRole?.Get<Companions>().partnerArrayRecordData.CheckPartnerInArray(partner.id) != true;
}

public enum PartnerState
{
    PET_STATE_LOCKING = 0,
    PET_STATE_CAN_UNLOCK = 1,
    PET_STATE_ACTIVATED = 2,
}

public sealed class PartnerRecordItem : PartnerBaseRecordItem
{
    public PartnerState state => (PartnerState)Values.Int(1);
    public long curFriendShip => Values.Long(2);

    /// <summary>The friendship needed for the partner to join or get the next star; 0 at the last star.</summary>
    public long nextFriendShip => Values.Long(3);
    public int normalVisit => Values.Int(4);
    public int vipVisit => Values.Int(5);
}
