/*
 * Answers from rows keyed by partner id whether a partner is in the battle array and whether
 * another one fits.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>The partners in the battle array, in their order.</summary>
public sealed class PartnerArrayRecordData()
    : RowRecordData<string, PartnerBaseRecordItem>(DataViewRecordNameDefine.PartnerArrayRecord, cols: 1, static row => row.GetString(0))
{
    public bool CheckPartnerInArray(string partnerID) => HasKey(partnerID);

    /// <summary>
    /// False once the rows reach the configured maximum.
    /// </summary>
    public bool CheckHasEmptySlot() => datas.Count < GameConfigManager.GetIntVal("PartnerArrayMaxCount");
}
