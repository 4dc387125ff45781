using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>The slots for helping partners, numbered from 1.</summary>
public sealed class PartnerHelpRecordData()
    : RowRecordData<int, PartnerHelpRecordItem>(DataViewRecordNameDefine.PartnerHelpRecord, cols: 4, static row => row.GetInt32(0))
{
    public List<PartnerHelpRecordItem> GetPartnerDataRecordList() => [.. datas.Values];

    public PartnerHelpRecordItem? GetPartnerItemByIndex(int index) => GetValue(index);

    /// <summary>A partner's slot. For a partner without one, a slot with zeros and empty texts.</summary>
    public PartnerHelpRecordItem GetPartnerItemByID(string partnerID) =>
        datas.Values.FirstOrDefault(slot => slot.id == partnerID) ?? new();

    public bool CheckPartnerIsHelping(string partnerID) => datas.Values.Any(slot => slot.id == partnerID);

    /// <summary>The slots with a partner.</summary>
    public List<PartnerHelpRecordItem> GetPartnerHelpList() => [.. datas.Values.Where(slot => slot.IsOpen && slot.id != "")];

    /// <summary>Whether there are free slots, and how many.</summary>
    public bool GetPartnerCanHelp(out int openCount)
    {
        openCount = datas.Values.Count(slot => slot.IsFree);
        return openCount > 0;
    }

    /// <summary>The first free slot, or -1.</summary>
    public int CheckHaveEmptySlot() => datas.Values.FirstOrDefault(slot => slot.IsFree)?.index ?? -1;
}

public enum PartnerHelpFieldState
{
    HELP_FIELD_STATE_LOCKING = 0,
    HELP_FIELD_STATE_UNLOCK = 1,
}

public sealed class PartnerHelpRecordItem : PartnerBaseRecordItem
{
    public int index => Values.Int(0);

    /// <summary>Empty for a free slot.</summary>
    public override string id => Values.Text(1);

    public PartnerHelpFieldState state => (PartnerHelpFieldState)Values.Int(2);

    /// <summary>The player's level that opens the slot.</summary>
    public int limitLevel => Values.Int(3);

    public bool IsOpen => state == PartnerHelpFieldState.HELP_FIELD_STATE_UNLOCK;
    public bool IsFree => IsOpen && id == "";
}
