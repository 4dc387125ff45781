/*
 * Holds the times of the melee and splits its eliminations into two lists that belong together by
 * index.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class MeleeBattleTimeTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string BossRefreshTime { get; set; } = "";
    public string PrepareEndTime { get; set; } = "";
    public string EndTime { get; set; } = "";
    public string Eliminate { get; set; } = "";
    [Derived] public List<string> meliminateTimeList { get; set; } = [];
    [Derived] public List<string> meliminateNumList { get; set; } = [];

    public int GetKey() => ID;

    /// <summary>
    /// Appends to the lists, so a second call would double them.
    /// </summary>
    public void Init()
    {
        // "10:00,5;10:30,3" gives the times 10:00 and 10:30 and the numbers 5 and 3.
        foreach (string[] step in Eliminate.Split(';', StringSplitOptions.RemoveEmptyEntries).Select(static step => step.Split(',')))
        {
            meliminateTimeList.Add(step[0]);
            // Without a comma the number is empty, which keeps both lists equally long.
            meliminateNumList.Add(step.ElementAtOrDefault(1) ?? "");
        }
    }
}

/// <summary>The times of the melee. Only the row 1 counts.</summary>
[Asset("MeleeBattleTime")]
public class MeleeBattleTimeData : TemplateDict<int, MeleeBattleTimeTpl>;
