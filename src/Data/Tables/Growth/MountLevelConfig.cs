/*
 * Keeps a row for each mount level, keyed by the level itself, and reports a lookup that finds
 * none.
 */
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class MountLevelConfigTpl : ITemplate<int>
{
    public int level { get; set; }
    public string consumeItem { get; set; } = "";
    public int needNum { get; set; }

    public int GetKey() => level;
}

[Asset("MountLevelConfig")]
public class MountLevelConfigData : TemplateDict<int, MountLevelConfigTpl>
{
    /// <summary>The level, or null and an error in the log.</summary>
    public MountLevelConfigTpl? GetMountLevelConfig(int level)
    {
        if (Find(level) is { } row)
            return row;

        // Asking for the level after the last one also ends here, so callers must handle null.
        LogSystem.LogError(" Dont have MountLevelConfig!  Sure this id TopLevel!  Level：", level);
        return null;
    }
}
