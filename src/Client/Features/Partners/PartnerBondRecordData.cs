/*
 * Keeps one row for each bond under the bond id in column 0, and reads the other columns through
 * typed properties when they are asked for.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>The bonds between partners.</summary>
public sealed class PartnerBondRecordData()
    : RowRecordData<string, PartnerBondDataRecordItem>(DataViewRecordNameDefine.PartnerBondRecordID,
        cols: 5, static row => row.GetString(0))
{
    public PartnerBondDataRecordItem? GetPartnerBondItem(string bondID) => GetValue(bondID);

    /// <summary>
    /// Copies the rows into a new list, so a caller can sort or shorten it without changing the
    /// record.
    /// </summary>
    public List<PartnerBondDataRecordItem> GetPartnerDataRecordList() => [.. datas.Values];
}

public enum BondState
{
    BOND_STATE_NONE = 0,
    BOND_STATE_CAN_ACTIVE = 1,
    BOND_STATE_ACTIVED = 2,
}

public sealed class PartnerBondDataRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string BondID => Values.Text(0);
    public int BondLevel => Values.Int(1);
    public BondState BondState => (BondState)Values.Int(2);
    public int PetCount => Values.Int(3);
    public string BondPetCount => Values.Text(4);
}
