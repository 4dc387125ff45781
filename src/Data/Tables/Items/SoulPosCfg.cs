using System.Linq;
using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>
/// What an equipment slot needs for souls, and the skill that they give. The columns of the skill have an entry for each career.
/// </summary>
public class SoulPosCfgTpl : ITemplate<int>
{
    /// <summary>The equipment slot.</summary>
    public int ID { get; set; }

    /// <summary>How far the slot must be strengthened.</summary>
    public int NeedStrLvl { get; set; }

    /// <summary>The lowest class of soul with which the skill can be learned.</summary>
    public int NeedSoulStep { get; set; }

    /// <summary>The item that learning the skill takes, as "id:count".</summary>
    [ItemKey] public string NeedItem { get; set; } = "";
    public string SoulSkills { get; set; } = "";
    public string SoulSkillIcon { get; set; } = "";
    public string SoulSkillName { get; set; } = "";
    public string SoulSkillDesc { get; set; } = "";

    /// <summary>For each career, the attack effects that change while the soul is awake, with colons between them.</summary>
    public string SoulEffId { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>The passive skill that a career learns; 0 for none.</summary>
    public int SkillOf(int career) => TemplateUtilTools.IntParse(SoulSkills.Split(',').ElementAtOrDefault(career - 1) ?? "");
}

[Asset("SoulPosCfg")]
public class SoulPosCfgData : TemplateDict<int, SoulPosCfgTpl>
{
    /// <summary>The passive skills that change attack effects, by effect.</summary>
    [NotStored] public Dictionary<string, int> soulEffDic { get; } = [];

    public override void Init()
    {
        soulEffDic.Clear();
        base.Init();
    }

    /// <summary>The passive skill that changes an attack effect; 0 when there is none.</summary>
    public int GetSoulSkillId(string effId) => soulEffDic.GetValueOrDefault(effId);

    protected override void OnRowFinished(SoulPosCfgTpl row)
    {
        string[] skills = row.SoulSkills.Split(',');
        string[] effects = row.SoulEffId.Split(',');
        if (skills.Length != effects.Length)
            return;

        foreach (var (skill, effectsOfJob) in skills.Zip(effects))
        {
            foreach (string effect in effectsOfJob.Split(':', StringSplitOptions.RemoveEmptyEntries))
                soulEffDic[effect] = TemplateUtilTools.IntParse(skill);
        }
    }
}
