namespace Orrin.Data.Tables;

/// <summary>A function of the game, and what opens it.</summary>
public class FuncActivityTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>0 a quest, 1 a role level.</summary>
    public int Type { get; set; }

    /// <summary>That quest or level.</summary>
    public int Value { get; set; }

    /// <summary>The function, a number that is fixed in the client.</summary>
    public int ActivityFunction { get; set; }

    /// <summary>Its button.</summary>
    [KeyOf(typeof(FuncRecData))] public string FuncRes { get; set; } = "";

    /// <summary>The path of the node in the main window to which the new function's icon flies.</summary>
    public string Target { get; set; } = "";
    [KeyOf(typeof(UiStringData))] public string FuncShortName { get; set; } = "";
    [TextKey] public string FuncName { get; set; } = "";
    [TextKey] public string FuncIntro { get; set; } = "";

    /// <summary>1 announces it before it opens.</summary>
    public int NeedNotice { get; set; }

    /// <summary>Tells the condition, if it is a quest.</summary>
    [TextKey] public string FuncCondition { get; set; } = "";

    /// <summary>What a role gets for it, as "id:count,id:count".</summary>
    [ItemKey] public string FuncUnlcokAward { get; set; } = "";
    [RunTime] public bool bAward { get; set; }
    [RunTime] public bool bUnlock { get; set; }

    public int GetKey() => ID;
}

[Asset("FuncActivity")]
public class FuncActivityData : TemplateDict<int, FuncActivityTpl>;
