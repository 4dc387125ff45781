using System.Globalization;
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A level of a passive skill: what it asks for and what it grants.</summary>
public class PassiveSkillLvUpTemplate : ITemplate<string>
{
    private const string AttributeEffect = "PlayerPropAdd";
    private const string BuffPrefix = "PS_Buff_";

    /// <summary>The skill's id and the level in three digits.</summary>
    public string id { get; set; } = "";
    public int roleLimitLv { get; set; }

    /// <summary>The passive skill that must have reached a level before; 0 for none.</summary>
    [Derived] public int preSkillId { get; set; }
    [Derived] public int preSkillLv { get; set; }

    /// <summary>These two, as "id,level".</summary>
    [Source] public string skillNeedTerm { get; set; } = "";
    public int costSkillPoint { get; set; }
    public int capitalType { get; set; }
    public int capitalAmount { get; set; }
    [Derived] public string costItemId { get; set; } = "";
    [Derived] public int costItemCount { get; set; }

    /// <summary>An item and its count, as "id,count".</summary>
    [Source] public string costItem { get; set; } = "";

    /// <summary>The attributes that the skill grants at this level, and how much of each.</summary>
    [Derived] public List<string> attrNames { get; set; } = [];
    [Derived] public List<int> attrValues { get; set; } = [];

    /// <summary>Its effects, between semicolons. "PlayerPropAdd,attribute,amount" grants an attribute.</summary>
    [Source] public string propList { get; set; } = "";

    public string GetKey() => id;

    public void Init()
    {
        (preSkillId, preSkillLv) = ParseNeedTerm(skillNeedTerm);
        (costItemId, costItemCount) = TemplateUtilTools.ParseKeyNumber(costItem, ',');
        foreach (string effect in propList.Split(';'))
        {
            if (effect.Split(',') is [AttributeEffect, var name, var amount, ..] && !name.StartsWith(BuffPrefix, StringComparison.Ordinal))
            {
                attrNames.Add(name);
                attrValues.Add(int.Parse(amount, CultureInfo.InvariantCulture));
            }
        }
    }

    /// <summary>The attributes that the skill grants at this level.</summary>
    public PropPackNew ToPack()
    {
        var pack = new PropPackNew();
        foreach (var (name, amount) in attrNames.Zip(attrValues))
            pack.SetAmount(name, amount);
        return pack;
    }

    /// <summary>The skill and the level of a text such as "1201,3"; zeros if it doesn't have two parts.</summary>
    internal static (int Skill, int Level) ParseNeedTerm(string text) => text.Split(',') is [var skill, var level]
        ? (TemplateUtilTools.IntParse(skill, 1), TemplateUtilTools.IntParse(level, 1))
        : (0, 0);
}

[Asset("PassiveSkillLvUp")]
public class PassiveSkillLvUpData : TemplateDict<string, PassiveSkillLvUpTemplate>
{
    public PassiveSkillLvUpTemplate? GetPassivitySkillGradeInfo(string id) => Find(id);

    public PassiveSkillLvUpTemplate? GetPassivitySkillGradeInfo(int id, int lv) => Find($"{id}{lv:000}");
}
