/*
 * Holds the rows of ranks by level, where one column can carry a text for each of two nations.
 * Init splits Name, Icon and Back into pairs and joins the two wage columns into awardItem, so the
 * derived columns stay empty until it has run.
 */
namespace Orrin.Data.Tables;

public class RankClient : ITemplate<int>
{
    public int Lv { get; set; }
    [Source] public string Name { get; set; } = "";
    public int Contrib { get; set; }
    public int HighestBA { get; set; }
    [Source] public string Icon { get; set; } = "";
    [Source] public string Back { get; set; } = "";
    public int PropPack { get; set; }
    [Source] public string Capital { get; set; } = "";
    [Source] public string WageItems { get; set; } = "";
    public int rankLevel { get; set; }
    [Derived] public string Name1 { get; set; } = "";
    [Derived] public string Name2 { get; set; } = "";
    [Derived] public string Icon1 { get; set; } = "";
    [Derived] public string Icon2 { get; set; } = "";
    [Derived] public string Back1 { get; set; } = "";
    [Derived] public string Back2 { get; set; } = "";
    [Derived] public string awardItem { get; set; } = "";

    public int GetKey() => Lv;

    public void Init()
    {
        (Name1, Name2) = ForBothNations(Name);
        (Icon1, Icon2) = ForBothNations(Icon);
        (Back1, Back2) = ForBothNations(Back);
        // An empty column leaves its comma behind, so whoever splits this must expect an empty
        // entry.
        awardItem = $"{Capital},{WageItems}";
    }

    /// <summary>
    /// Only exactly two pieces are told apart: "a,b" gives (a, b), while "a" and "a,b,c" both give
    /// the first piece twice.
    /// </summary>
    private static (string, string) ForBothNations(string text) =>
        text.Split(',') is [var first, var second] ? (first, second) : (text.Split(',')[0], text.Split(',')[0]);
}

/// <summary>The ranks of the peerage with their wages, by level.</summary>
[Asset("RankClient")]
public class RankClientData : TemplateDict<int, RankClient>;
