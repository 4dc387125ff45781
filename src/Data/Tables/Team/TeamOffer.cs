/*
 * Finds team bounties by level and camp, or by their entry NPC. Init fills pos while the table is
 * read; the queries then scan the rows in stored order and don't use the key.
 */
using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

public class TplTeamOffer : ITemplate<int>
{
    public int ID { get; set; }
    public int TeamID { get; set; }
    public int Camp { get; set; }
    public int StarLevel { get; set; }
    public int LimitLevel { get; set; }
    public int OfferScene { get; set; }
    public string WantedName { get; set; } = "";
    public string EntryNpc { get; set; } = "";
    public int HelpChivalry { get; set; }
    public int RecommendLevel { get; set; }
    [Derived] public Vector3 pos { get; set; }
    [Source] public string DestPosition { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>
    /// A text without exactly three pieces gives the zero vector, but a piece that is no number
    /// throws, which TableSource reports as a fault of the row.
    /// </summary>
    public void Init() => pos = TemplateUtilTools.ParseVector3(DestPosition);
}

/// <summary>The bounties for teams.</summary>
[Asset("TeamOffer")]
public class TeamOfferData : TemplateDict<int, TplTeamOffer>
{
    /// <summary>
    /// The level must equal LimitLevel, which is no minimum here: level 41 doesn't find a row for
    /// 40. Each call builds a new list, empty if nothing fits.
    /// </summary>
    public List<TplTeamOffer> GetLevelWantedList(int level, int nation) => [.. data.Where(row => row.LimitLevel == level && row.Camp == nation)];

    /// <summary>
    /// Gives the first row that GetLevelWantedList would list, or null.
    /// </summary>
    public TplTeamOffer? GetOfferDataByLevel(int level, int nation) => data.FirstOrDefault(row => row.LimitLevel == level && row.Camp == nation);

    public TplTeamOffer? GetDataByNpcID(string id) => data.FirstOrDefault(row => row.EntryNpc == id);
}
