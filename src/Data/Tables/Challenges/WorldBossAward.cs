/*
 * Holds the awards of a boss's scene as a list nested in the row, not as a table of their own.
 */
namespace Orrin.Data.Tables;

/// <summary>The awards of a world boss's scene. Not used.</summary>
public class WorldBossAward : ITemplate<int>
{
    public string BossID { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }
    public List<BossAward> bossAwardList { get; set; } = [];
    public string ID { get; set; } = "";

    /// <summary>
    /// The key is the scene, not the text ID, so a lookup takes a SceneID.
    /// </summary>
    public int GetKey() => SceneID;
}

public class BossAward
{
    public string ID { get; set; } = "";
    public string AwardDes { get; set; } = "";
    [ItemKey] public string Award { get; set; } = "";
}

[Asset("WorldBossAward")]
public class WorldBossAwardData : TemplateDict<int, WorldBossAward>;
