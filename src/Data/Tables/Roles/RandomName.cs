using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>Syllables for names.</summary>
public class RandomNameTpl : ITemplate<int>
{
    public int Index { get; set; }
    [Derived] public string[] strNames { get; set; } = [];

    /// <summary>The syllables, between commas.</summary>
    [Source] public string Text { get; set; } = "";

    public int GetKey() => Index;

    public void Init() => strNames = Text.Split(',');
}

/// <summary>
/// Syllables by position: the first of a name, the last for men and for women, and the middle ones for men and for women.
/// </summary>
[Asset("RandomName")]
public class RandomNameData : TemplateDict<int, RandomNameTpl>
{
    private const int MiddleSyllablePercent = 99;
    private const int MaxTries = 100;

    /// <summary>A name other than the given one, as far as the syllables allow.</summary>
    public string RandomNameU(int iSex, string strName)
    {
        if (data is not [var first, var lastOfMen, var lastOfWomen, var middleOfMen, var middleOfWomen, ..])
            return "";

        var (middle, last) = iSex == 1 ? (middleOfMen, lastOfMen) : (middleOfWomen, lastOfWomen);
        string name = "";
        for (int tries = 0; tries < MaxTries && (name == "" || name == strName); tries++)
            name = Pick(first) + (Random.Shared.Next(100) < MiddleSyllablePercent ? Pick(middle) : "") + Pick(last);
        return name;
    }

    public override IEnumerable<(object? Row, string Fault)> FindFaults() =>
        data.Length >= 5 ? base.FindFaults() : base.FindFaults().Append((null, "names need five rows of syllables"));

    private static string Pick(RandomNameTpl syllables) => Random.Shared.GetItems(syllables.strNames, 1)[0];
}
