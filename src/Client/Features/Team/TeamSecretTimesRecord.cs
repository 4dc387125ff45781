using Orrin.Client.Records;

namespace Orrin.Client.Features.Team;

/// <summary>How many of today's runs the player has used in the team dungeons of each family.</summary>
public sealed class TeamSecretTimesRecord()
    : RowRecordData<int, TeamSecretTimesRecordItem>(DataViewRecordNameDefine.TeamSecretTime, cols: 3, static row => row.GetInt32(0))
{
    public int GetTeamSecretTimes(int type) => GetValue(type)?.normalTimes ?? 0;
}

public sealed class TeamSecretTimesRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int type => Values.Int(0);
    public int normalTimes => Values.Int(1);
    public int extraTimes => Values.Int(2);
}
