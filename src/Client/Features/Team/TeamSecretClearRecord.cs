/*
 * Answers whether a zone is cleared from a two-column table keyed by zone id, where a missing row
 * gives false, just like a flag other than 1.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Team;

/// <summary>Which team dungeons the player has cleared.</summary>
public sealed class TeamSecretClearRecord()
    : RowRecordData<int, TeamSecretClearRecordItem>(DataViewRecordNameDefine.TeamSecretClearRecordName,
        cols: 2, static row => row.GetInt32(0))
{
    public bool IsTeamSecretClear(int zoneId) => GetValue(zoneId)?.isClear == 1;
}

public sealed class TeamSecretClearRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int zoneId => Values.Int(0);
    public int isClear => Values.Int(1);
}
