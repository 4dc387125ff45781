namespace Orrin.Data.Tables;

public class MountLevelConfigTpl : ITemplate<int>
{
    public int level { get; set; }
    public string consumeItem { get; set; } = "";
    public int needNum { get; set; }

    public int GetKey() => level;
}

[Asset("MountLevelConfig")]
public class MountLevelConfigData : TemplateDict<int, MountLevelConfigTpl>;
