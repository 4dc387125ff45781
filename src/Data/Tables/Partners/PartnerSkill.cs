/*
 * Keeps what each level of a skill costs, in rows under the joint key "skillID_skillLevel". GetKey
 * and GetSkillUpInfoByIDAndLevel must build that key alike, or lookups miss. Init turns the row's
 * source texts into the derived price, currency and item arrays.
 */
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A level of a partner's skill, and what reaching it takes.</summary>
public class PartnerSkillTpl : ITemplate<string>
{
    [Derived] public string[] upgradeItemID { get; set; } = [];
    [Derived] public int[] upgradeItemCount { get; set; } = [];
    public string skillID { get; set; } = "";
    public int skillType { get; set; }
    public int skillLevel { get; set; }

    /// <summary>The price and its currency.</summary>
    [Derived] public int consumeMN { get; set; }
    [Derived] public int consumeType { get; set; }

    /// <summary>These two, as "currency:price".</summary>
    [Source] public string UpgradeCapital { get; set; } = "";
    public int consumePV { get; set; }

    /// <summary>The step that the partner must have reached.</summary>
    public int needStepLevel { get; set; }
    [KeyOf(typeof(PartnerAddPackageData))] public int MasterAddPck { get; set; }
    [ItemKey][Source] public string UpgradeItems { get; set; } = "";

    public string GetKey() => $"{skillID}_{skillLevel}";

    public void Init()
    {
        // Split would make one empty entry from an empty text, so both arrays keep their empty
        // defaults instead.
        if (UpgradeItems != "")
        {
            var items = UpgradeItems.Split(',').Select(item => TemplateUtilTools.ParseKeyNumber(item)).ToArray();
            // Both arrays come from the same list, so an index means the same item in each.
            upgradeItemID = [.. items.Select(item => item.Key)];
            upgradeItemCount = [.. items.Select(item => item.Number)];
        }

        // For "2:500", consumeType becomes 2 and consumeMN 500.
        var (currency, price) = TemplateUtilTools.ParseKeyNumber(UpgradeCapital);
        consumeType = TemplateUtilTools.IntParse(currency);
        consumeMN = price;
    }
}

[Asset("PartnerSkill")]
public class PartnerSkillData : TemplateDict<string, PartnerSkillTpl>
{
    public PartnerSkillTpl? GetSkillUpInfoByIDAndLevel(string skillId, int level) => Find($"{skillId}_{level}");
}
