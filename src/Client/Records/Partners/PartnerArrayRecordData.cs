namespace Orrin.Client.Records;

/// <summary>The partners in the battle array, in their order.</summary>
public sealed class PartnerArrayRecordData()
    : RowRecordData<string, PartnerBaseRecordItem>("pet_array_rec", cols: 1, static row => row.GetString(0))
{
    public bool CheckPartnerInArray(string partnerID) => HasKey(partnerID);
}

/// <summary>A row that names a partner.</summary>
public class PartnerBaseRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public virtual string id => Values.Text(0);
}
