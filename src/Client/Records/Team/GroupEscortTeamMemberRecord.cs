namespace Orrin.Client.Records;

/// <summary>Who of the team joins the escort that its leader called, by name.</summary>
public sealed class GroupEscortTeamMemberRecord()
    : RowRecordData<string, GroupEscortTeamMemberRecordItem>("team_escort_mem", cols: 3, static row => row.GetString(0));

public sealed class GroupEscortTeamMemberRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The member's name.</summary>
    public string uid => Values.Text(0);

    /// <summary>0 no answer yet, 1 ready, 2 not ready.</summary>
    public int reply => Values.Int(1);

    /// <summary>2 is offline.</summary>
    public int state => Values.Int(2);
}
