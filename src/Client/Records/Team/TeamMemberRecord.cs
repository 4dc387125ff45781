namespace Orrin.Client.Records;

/// <summary>The members of the player's team, by name.</summary>
public sealed class TeamMemberRecord()
    : RowRecordData<string, TeamMemeberRecordItem>("team_rec", cols: 23, static row => row.GetString(1))
{
    /// <summary>Who leaves the team loses all members at once.</summary>
    public override void OnRecordClear()
    {
        KeyValuePair<string, TeamMemeberRecordItem>[] members = [.. GetAllData()];
        base.OnRecordClear();
        foreach (var (name, member) in members)
            OnItemRemoved(name, member);
    }
}

public sealed class TeamMemeberRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string uid => Values.Text(0);
    public string memName => Values.Text(1);
    public int level => Values.Int(2);
    public int country => Values.Int(3);
    public int job => Values.Int(4);
    public int sex => Values.Int(5);
    public int battleAbility => Values.Int(6);
    public long preOffLineTime => Values.Long(7);

    /// <summary>1 leads the team.</summary>
    public int teamDuty => Values.Int(8);

    public string headIconPhoto => Values.Text(9);
    public int roleSceneId => Values.Int(10);
    public string buffer => Values.Text(11);
    public long curHp => Values.Long(12);
    public string guildName => Values.Text(13);
    public long maxHp => Values.Long(14);
    public int followState => Values.Int(15);
    public int ready => Values.Int(16);
    public int zoneID => Values.Int(17);
    public int online => Values.Int(18);

    /// <summary>Where the member stands in the world: X and Z.</summary>
    public float posX => Values.Float(19, 1000);

    public float posY => Values.Float(20, 1000);
    public int kick => Values.Int(21);

    /// <summary>1 while the leader fights.</summary>
    public int fightState => Values.Int(22);
}
