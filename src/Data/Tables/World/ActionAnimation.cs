namespace Orrin.Data.Tables;

/// <summary>A social action of a role, such as bowing, waving or dancing.</summary>
public class ActionAnimationTpl : ITemplate<string>
{
    public string id { get; set; } = "";

    /// <summary>The skill that does it.</summary>
    public string actionName { get; set; } = "";
    public string icon { get; set; } = "";
    [KeyOf(typeof(NameStringData))] public string uiname { get; set; } = "";

    public string GetKey() => id;
}

[Asset("ActionAnimation")]
public class ActionAnimationData : TemplateDict<string, ActionAnimationTpl>;
