namespace Orrin.Data.Tables;

public class TplTeamSecretTime : ITemplate<int>
{
    public int ID { get; set; }
    public int NomalTimes { get; set; }
    public int ChivalryTimes { get; set; }
    public int ResetType { get; set; }

    public int GetKey() => ID;
}

/// <summary>How many runs of team dungeons bring the full awards on a day, and how many further runs bring other awards.</summary>
[Asset("TeamSecretTimes")]
public class TeamSecretTimesData : TemplateDict<int, TplTeamSecretTime>;
