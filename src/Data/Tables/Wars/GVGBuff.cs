namespace Orrin.Data.Tables;

public class GVGBuffTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The glow of a player who has the buff: 1 for the effect "GVG_SkillEffect1".</summary>
    public int Type { get; set; }

    /// <summary>The seconds after which a buff that was taken appears again.</summary>
    public int Interval { get; set; }
    public string Pos { get; set; } = "";
    [KeyOf(typeof(BufferClientData))] public string BufferId { get; set; } = "";
    [RunTime] public float x { get; set; }
    [RunTime] public float z { get; set; }

    public int GetKey() => ID;
}

/// <summary>The places of buffs in the war of guilds.</summary>
[Asset("GuildCrossFight/GVGBuff")]
public class GVGBuffData : TemplateDict<int, GVGBuffTpl>
{
    public GVGBuffTpl? GetMapBuffPositionData(int id) => GetTemplate(id);
}
