using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>The places for partners that help, from 1.</summary>
public sealed class PartnerHelpRecordData()
    : RowRecordData<int, PartnerHelpRecordItem>(DataViewRecordNameDefine.PartnerHelpRecord, cols: 4, static row => row.GetInt32(0))
{
    public List<PartnerHelpRecordItem> GetPartnerDataRecordList() => [.. datas.Values];

    public PartnerHelpRecordItem? GetPartnerItemByIndex(int index) => GetValue(index);

    /// <summary>The place of a partner; for one who doesn't help, a place that reads as zeros and empty texts.</summary>
    public PartnerHelpRecordItem GetPartnerItemByID(string partnerID) =>
        datas.Values.FirstOrDefault(place => place.id == partnerID) ?? new();

    public bool CheckPartnerIsHelping(string partnerID) => datas.Values.Any(place => place.id == partnerID);

    /// <summary>The places from which partners help.</summary>
    public List<PartnerHelpRecordItem> GetPartnerHelpList() => [.. datas.Values.Where(place => place.IsOpen && place.id != "")];

    /// <summary>Whether there are free places, and how many.</summary>
    public bool GetPartnerCanHelp(out int openCount)
    {
        openCount = datas.Values.Count(place => place.IsFree);
        return openCount > 0;
    }

    /// <summary>The first free place, or -1.</summary>
    public int CheckHaveEmptySlot() => datas.Values.FirstOrDefault(place => place.IsFree)?.index ?? -1;
}

public enum PartnerHelpFieldState
{
    HELP_FIELD_STATE_LOCKING = 0,
    HELP_FIELD_STATE_UNLOCK = 1,
}

public sealed class PartnerHelpRecordItem : PartnerBaseRecordItem
{
    public int index => Values.Int(0);

    /// <summary>Empty while nobody helps from here.</summary>
    public override string id => Values.Text(1);

    public PartnerHelpFieldState state => (PartnerHelpFieldState)Values.Int(2);

    /// <summary>The player's level that opens the place.</summary>
    public int limitLevel => Values.Int(3);

    public bool IsOpen => state == PartnerHelpFieldState.HELP_FIELD_STATE_UNLOCK;
    public bool IsFree => IsOpen && id == "";
}
