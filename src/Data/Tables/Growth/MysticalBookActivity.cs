using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>A mystical book at a level.</summary>
public class TplMysticalBookActivity : ITemplate<string>
{
    [Derived][ItemKey] public string itemId { get; set; } = "";
    [Derived] public int itemNum { get; set; }
    public int ID { get; set; }
    public int BookID { get; set; }
    public int Level { get; set; }

    /// <summary>
    /// What unlocks it: 1 the role's level, 2 the role's power. The local server knows no other types. Windows can also show 3 the
    /// meridian level, 4 orange equipment, and 0 the condition that <see cref="OpenCondition"/> tells.
    /// </summary>
    public int ActivityType { get; set; }

    /// <summary>The library of the attributes that it can have.</summary>
    public int PackLibID { get; set; }

    /// <summary>The value that the condition of <see cref="ActivityType"/> needs.</summary>
    public int ActivityValue { get; set; }
    public string Property { get; set; } = "";

    /// <summary>The price of refining once, as "id:count".</summary>
    public string BookBaptiseCost { get; set; } = "";
    public string Skill { get; set; } = "";
    public string SkillName { get; set; } = "";
    public string SkillDes { get; set; } = "";
    public string SkillIcon { get; set; } = "";
    public string BookIcon { get; set; } = "";
    public string BookName { get; set; } = "";
    public string BookDes { get; set; } = "";

    /// <summary>The text that tells the condition.</summary>
    public string OpenCondition { get; set; } = "";

    public string GetKey() => $"{BookID}_{Level}";

    public void Init()
    {
        (itemId, itemNum) = TemplateUtilTools.ParseKeyNumber(BookBaptiseCost);
    }
}

[Asset("MysticalBookActivity")]
public class MysticalBookActivityData : TemplateDict<string, TplMysticalBookActivity>
{
    /// <summary>The levels of each book, in the order of the table.</summary>
    [NotStored] public OrderedDictionary<int, List<TplMysticalBookActivity>> MysticalBookActivityDic { get; } = [];

    public override void Init()
    {
        MysticalBookActivityDic.Clear();
        base.Init();
    }

    public List<TplMysticalBookActivity>? GetTplMysticalBookActivityList(int bookId) => MysticalBookActivityDic.GetValueOrDefault(bookId);

    /// <summary>The row of a book's id and level, with "_" between them.</summary>
    public TplMysticalBookActivity? GetTpl(string key) => Find(key);

    protected override void OnRowFinished(TplMysticalBookActivity row)
    {
        if (!MysticalBookActivityDic.TryGetValue(row.BookID, out var levels))
            MysticalBookActivityDic.Add(row.BookID, levels = []);
        levels.Add(row);
    }
}
