using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>What a team is formed for: a dungeon, an escort, a hunt …</summary>
public class TplTeamType : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>1, 9 and 10 are team dungeons, 8 is an elite one.</summary>
    public int Type { get; set; }

    /// <summary>The family of a dungeon. Its dungeons share a tab and the count of today's runs.</summary>
    public int SecretType { get; set; }

    /// <summary>The dungeon's number within its tab, from 1.</summary>
    public int Index { get; set; }
    [TextKey] public string Name { get; set; } = "";
    public int LimitLevel { get; set; }
    [TextKey] public string LimitTime { get; set; } = "";
    [KeyOf(typeof(SecretItemData))] public int ObjectID { get; set; }
    public int DayTimes { get; set; }

    /// <summary>The days of the week on which it is open, from 0 for Sunday.</summary>
    public string OpenDay { get; set; } = "";
    public int RecommendLevel { get; set; }
    public int RecommendPower { get; set; }
    public string Reward { get; set; } = "";
    [TextKey] public string TaskTarget { get; set; } = "";
    public string ZonePic { get; set; } = "";

    /// <summary>1 for dungeons.</summary>
    public int IsTeamZone { get; set; }
    public string ZoneIcon { get; set; } = "";
    [TextKey] public string Award { get; set; } = "";

    /// <summary>The activity to which it belongs.</summary>
    public int ActivityID { get; set; }

    public int GetKey() => ID;

    public void Init() { }
}

[Asset("TeamType")]
public class TeamTypeData : TemplateDict<int, TplTeamType>
{
    public TplTeamType? GetTplTeamType(int type) => data.FirstOrDefault(row => row.Type == type);
}
