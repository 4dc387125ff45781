using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A partner's skill.</summary>
public class SubordinateSkill : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string SkillId { get; set; } = "";

    /// <summary>Which step of its effect each event of the animation starts, as "event,step;event,step".</summary>
    public string Params { get; set; } = "";

    public string GetKey() => SkillId;

    /// <summary>The step of an event, or -1.</summary>
    public int GetIndex(string functionName) =>
        (from entry in Params.Split(';')
         let pieces = entry.Split(',')
         where pieces[0] == functionName && pieces.Length > 1
         select TemplateUtilTools.IntParse(pieces[1], -1)).DefaultIfEmpty(-1).First();
}

[Asset("SubordinateSkill")]
public class SubordinateSkillData : TemplateDict<string, SubordinateSkill>;
