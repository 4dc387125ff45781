namespace Orrin.Data.Tables;

/// <summary>What a function opens, and its button in the main window if it has one.</summary>
public class FuncRecTpl : ITemplate<string>
{
    public string ID { get; set; } = "";

    /// <summary>The button's node in the main window.</summary>
    public string SpriteName { get; set; } = "";

    /// <summary>The function's icon.</summary>
    public string IconName { get; set; } = "";

    /// <summary>The name of a window, or the key of another target of links.</summary>
    public string UIPanel { get; set; } = "";
    public int ChildParam { get; set; }

    /// <summary>"True" for a function that must be unlocked.</summary>
    public string Activity { get; set; } = "";
    [Derived] public bool FuncActivity { get; set; }

    public string GetKey() => ID;

    public void Init() => FuncActivity = Activity == "True";
}

[Asset("FuncRec")]
public class FuncRecData : TemplateDict<string, FuncRecTpl>;
