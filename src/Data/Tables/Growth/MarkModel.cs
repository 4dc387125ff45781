/*
 * Gives a mark's look at each level, keyed by both, and scans a mark's rows for icon changes and
 * the highest level.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class TplMarkModel : ITemplate<string>
{
    [KeyOf(typeof(MarkData))] public string ID { get; set; } = "";
    public int Level { get; set; }
    public string Resource { get; set; } = "";
    public string Effect { get; set; } = "";
    public string Icon { get; set; } = "";

    public string GetKey() => $"{ID}_{Level}";
}

[Asset("MarkModel")]
public class MarkModelData : TemplateDict<string, TplMarkModel>
{
    /// <summary>The levels at which a mark gets another icon.</summary>
    public List<TplMarkModel> GetDifferentIconList(string markId)
    {
        var changes = new List<TplMarkModel>();
        foreach (var model in data.Where(model => model.ID == markId))
        {
            // Compares with the last row kept, in table order: icons a, a, b, a keep the first,
            // third and fourth. Leading empty icons are skipped.
            if (model.Icon != (changes.LastOrDefault()?.Icon ?? ""))
                changes.Add(model);
        }

        return changes;
    }

    /// <summary>
    /// DefaultIfEmpty gives 0 for a mark without rows, where Max alone would throw.
    /// </summary>
    public int GetMarkMaxLevel(string markId) =>
        data.Where(model => model.ID == markId).Select(model => model.Level).DefaultIfEmpty().Max();
}
