namespace Orrin.Data.Tables;

/// <summary>How a skin of a mount is unlocked.</summary>
public class MountSkinUnlockTpl : ITemplate<string>
{
    public string id { get; set; } = "";
    [KeyOf(typeof(MountSkinClientData))] public string skinId { get; set; } = "";

    /// <summary>The price as "currency:amount".</summary>
    public string unlockFee { get; set; } = "";

    /// <summary>The item as "id:count".</summary>
    [ItemKey] public string unlockItems { get; set; } = "";

    /// <summary>A skin that must be owned first.</summary>
    [KeyOf(typeof(MountSkinClientData))] public string preSkinId { get; set; } = "";

    /// <summary>The text that tells the condition.</summary>
    public string getSkin { get; set; } = "";

    /// <summary>1 by a condition, 2 by an item.</summary>
    public int unlockT { get; set; }
    public string ConfigID { get; set; } = "";

    public string GetKey() => skinId;
}

[Asset("MountSkinUnlock")]
public class MountSkinUnlockData : TemplateDict<string, MountSkinUnlockTpl>
{
    public MountSkinUnlockTpl? GetUnlockSkin(string skinId) => Find(skinId);
}
