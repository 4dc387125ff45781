/*
 * Holds rows looked up by id and fills no derived columns: both award columns stay the text as
 * stored, so a reader has to parse them.
 */
namespace Orrin.Data.Tables;

public class AprtcFinishPlane : ITemplate<int>
{
    public int id { get; set; }
    public int ability { get; set; }
    public int finishTaskTimes { get; set; }
    public int secretTimes { get; set; }
    public int intimacyOfferTimes { get; set; }
    public string aprtcAward { get; set; } = "";
    public string masterAward { get; set; } = "";

    public int GetKey() => id;
}

/// <summary>What an apprentice does to graduate.</summary>
[Asset("AprtcFinishPlan")]
public class AprtcFinishPlanData : TemplateDict<int, AprtcFinishPlane>;
