namespace Orrin.Client.Records;

/// <summary>The places for partners that help, from 1.</summary>
public sealed class PartnerHelpRecordData()
    : RowRecordData<int, PartnerHelpRecordItem>("pet_help_rec", cols: 4, static row => row.GetInt32(0));

public sealed class PartnerHelpRecordItem : PartnerBaseRecordItem
{
    public int index => Values.Int(0);

    /// <summary>Empty while nobody helps from here.</summary>
    public override string id => Values.Text(1);

    public int state => Values.Int(2);

    /// <summary>The player's level that opens the place.</summary>
    public int limitLevel => Values.Int(3);
}
