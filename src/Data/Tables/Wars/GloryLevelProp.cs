namespace Orrin.Data.Tables;

public class GloryLevelPropTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int HPAdd { get; set; }
    public int AttackAdd { get; set; }
    public int DefendAdd { get; set; }
    public int GVG_DamToTower { get; set; }
    public int GVG_ObjDefend { get; set; }

    public string GetKey() => ID;
}

/// <summary>All that a role has gained when it reaches a level of glory.</summary>
[Asset("GuildCrossFight/GloryLevelProp")]
public class GloryLevelPropData : TemplateDict<string, GloryLevelPropTpl>
{
    public GloryLevelPropTpl? GetGloryPackage(string? id) => string.IsNullOrEmpty(id) ? null : GetTemplate(id);
}
