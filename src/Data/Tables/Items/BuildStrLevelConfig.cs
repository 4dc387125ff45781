namespace Orrin.Data.Tables;

/// <summary>How far the slot of a piece may be strengthened, for each quality.</summary>
public class BuildLevelConfig : ITemplate<int>
{
    /// <summary>The piece's level.</summary>
    public int Level { get; set; }
    public int Orange { get; set; }
    public int Purple { get; set; }
    public int Blue { get; set; }
    public int Green { get; set; }
    public int Red { get; set; }

    public int GetKey() => Level;
}

[Asset("BuildStrLevelConfig")]
public class BuildStrLevelConfigData : TemplateDict<int, BuildLevelConfig>
{
    /// <summary>
    /// Whether a slot of the level <paramref name="boxLv"/> may be strengthened further for a piece of this level and quality.
    /// </summary>
    public bool CanStrenEquip(int equipLv, int quality, int boxLv) =>
        GetTemplate(equipLv) is { } caps && boxLv < (ItemQuality)quality switch
        {
            ItemQuality.Green => caps.Green,
            ItemQuality.Blue => caps.Blue,
            ItemQuality.Purple => caps.Purple,
            ItemQuality.Orange => caps.Orange,
            ItemQuality.Red => caps.Red,
            _ => 0,
        };
}
