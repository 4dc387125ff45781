using System.Linq;

namespace Orrin.Data.Tables;

public class AcupointTemplate : ITemplate<int>
{
    public int id { get; set; }

    /// <summary>The passive skill that opens it, and the level at which it does.</summary>
    public int prevSkillId { get; set; }
    public int prevSkillLv { get; set; }

    /// <summary>The passive skill that belongs to it.</summary>
    public int activeSkillId { get; set; }

    /// <summary>The stone that the window shows for an empty acupoint. Others fit, too.</summary>
    [ItemKey] public string consumeItem { get; set; } = "";

    public int GetKey() => id;
}

[Asset("Acupoint")]
public class AcupointData : TemplateDict<int, AcupointTemplate>
{
    public AcupointTemplate? GetAcupointBySkillId(int skillId) => data.FirstOrDefault(point => point.activeSkillId == skillId);

    /// <summary>The first acupoint that a passive skill opens.</summary>
    public AcupointTemplate? GetAcupointByPrevId(int skillId) => data.FirstOrDefault(point => point.prevSkillId == skillId);

    public AcupointTemplate? GetAcupointInfoById(int id) => GetTemplate(id);

    /// <summary>Whether the passive skill belongs to an acupoint.</summary>
    public bool IsAcupoint(int id) => GetAcupointBySkillId(id) is not null;
}
