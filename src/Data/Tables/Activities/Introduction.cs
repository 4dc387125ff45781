using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A text about the game for players who wait in a server's queue.</summary>
public class IntroductionTpl : ITemplate<int>
{
    public int ID { get; set; }

    [TextKey] public string Title { get; set; } = "";

    [TextKey] public string Name { get; set; } = "";

    [TextKey] public string Content { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("Introduction")]
public class IntroductionData : TemplateDict<int, IntroductionTpl>
{
    /// <summary>All rows in order, starting with a random one.</summary>
    public List<IntroductionTpl> GetRandomList()
    {
        int first = Random.Shared.Next(data.Length) + 1;
        return [.. data.Where(row => row.ID >= first), .. data.Where(row => row.ID < first)];
    }
}
