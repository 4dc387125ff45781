using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class MountStepConfigTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Step { get; set; }

    /// <summary>The stars that lead to the next step.</summary>
    public int NeedStar { get; set; }
    public string UpgradeFeeding { get; set; } = "";

    public int GetKey() => Step;
}

[Asset("MountStepConfig")]
public class MountStepConfigData : TemplateDict<int, MountStepConfigTpl>
{
    /// <summary>The step, or null and an error in the log.</summary>
    public MountStepConfigTpl? GetMountStepConfig(int step)
    {
        if (Find(step) is { } row)
            return row;

        LogSystem.LogError(" Dont have MountStepConfig!  Sure this id TopLevel!   Step：", step);
        return null;
    }
}
