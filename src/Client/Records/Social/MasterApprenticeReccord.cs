namespace Orrin.Client.Records;

/// <summary>Who is tied to the player as master or apprentice, by their ids.</summary>
public sealed class MasterApprenticeReccord()
    : RowRecordData<string, MAMemberInfoItem>("masteraprtc_rec", cols: 14, static row => row.GetString(0));

public sealed class MAMemberInfoItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string uid => Values.Text(0);
    public string name => Values.Text(1);
    public int lv => Values.Int(2);
    public int nation => Values.Int(3);
    public int job => Values.Int(4);
    public int sex => Values.Int(5);
    public int fight => Values.Int(6);
    public string guildName => Values.Text(7);

    /// <summary>0 while online, -1 without a time, else since when, in seconds.</summary>
    public long offline => Values.Long(8);

    public int release => Values.Int(9);
    public int bApprenticeLevel => Values.Int(10);
    public int bSync => Values.Int(11);

    /// <summary>When it began, in seconds.</summary>
    public long apprenticeTime => Values.Long(12);

    public int relationShip => Values.Int(13);
}
