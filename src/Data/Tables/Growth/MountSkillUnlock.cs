namespace Orrin.Data.Tables;

/// <summary>What a mount's skill needs before it can be used.</summary>
public class MountSkillUnlock : ITemplate<string>
{
    public string id { get; set; } = "";
    public string skillId { get; set; } = "";

    /// <summary>The item as "id:count".</summary>
    [ItemKey] public string unlockItems { get; set; } = "";

    /// <summary>The mount's step.</summary>
    public int unlockStep { get; set; }
    [Derived] public string itemId { get; set; } = "";
    [Derived] public int needNum { get; set; }

    public string GetKey() => skillId;

    public void Init()
    {
        (itemId, needNum) = TemplateUtilTools.ParseKeyNumber(unlockItems);
    }
}

[Asset("MountSkillUnlock")]
public class MountSkillUnlockData : TemplateDict<string, MountSkillUnlock>
{
    public MountSkillUnlock? GetMountSkillUnlockConfig(string skillId) => Find(skillId);
}
