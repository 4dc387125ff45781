/*
 * Answers questions about the chapters and levels of the fights, where a level means a row's ID
 * and not its Level column.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class IntimacyOfferTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Chapter { get; set; }
    public int Level { get; set; }
    public string Title { get; set; } = "";
    public string Desc { get; set; } = "";
    public string Award { get; set; } = "";
    public int MonsterLevel { get; set; }
    public int RecommendPower { get; set; }
    public int DiffStar { get; set; }
    public string Icon { get; set; } = "";

    /// <summary>The experience for each completion.</summary>
    public int Experience => 300 * ID;

    public int GetKey() => ID;
}

/// <summary>Timed fights, alone or with the team, ordered in chapters.</summary>
[Asset("IntimacyOffer")]
public class IntimacyOfferData : TemplateDict<int, IntimacyOfferTpl>
{
    /// <summary>
    /// Counts the different chapter numbers from 1 to one less than the number of rows: six rows
    /// with chapters 0, 1, 1, 2, 2, 3 give 3.
    /// </summary>
    public int GetTotalChapters() =>
        data.Select(static row => row.Chapter).Distinct().Count(chapter => chapter >= 1 && chapter < data.Length);

    /// <summary>
    /// An empty table gives 0, because DefaultIfEmpty keeps Max from throwing.
    /// </summary>
    public int GetMaxLevel() => data.Select(static row => row.ID).DefaultIfEmpty().Max();

    /// <summary>
    /// A level without a row gives 0, and GetTemplate logs a warning.
    /// </summary>
    public int GetChapterByLevel(int level) => GetTemplate(level)?.Chapter ?? 0;
}
