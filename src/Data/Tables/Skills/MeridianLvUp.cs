namespace Orrin.Data.Tables;

/// <summary>A level of a meridian.</summary>
public class MeridianLvUpTemplate : ITemplate<string>
{
    /// <summary>The meridian's id and the level.</summary>
    public string id { get; set; } = "";
    public int roleLimitLv { get; set; }
    [Derived] public int preSkillId { get; set; }
    [Derived] public int preSkillLv { get; set; }
    public int costSkillPoint { get; set; }
    public int capitalType { get; set; }
    public int capitalAmount { get; set; }
    [Derived] public string costItemId { get; set; } = "";
    [Derived] public int costItemCount { get; set; }
    public string propList { get; set; } = "";

    /// <summary>What must have been reached before, as "id,level".</summary>
    [Source] public string meridianNeedTerm { get; set; } = "";

    /// <summary>An item and its count, as "id,count".</summary>
    [Source] public string costItem { get; set; } = "";

    public string GetKey() => id;

    public void Init()
    {
        (preSkillId, preSkillLv) = PassiveSkillLvUpTemplate.ParseNeedTerm(meridianNeedTerm);
        (costItemId, costItemCount) = TemplateUtilTools.ParseKeyNumber(costItem, ',');
    }
}

/// <summary>The game doesn't load this table.</summary>
public class MeridianLvUpData : TemplateDict<string, MeridianLvUpTemplate>;
