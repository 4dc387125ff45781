/*
 * Keeps a power number for each level, with the level itself as the key.
 */
namespace Orrin.Data.Tables;

public class LevelFightPower : ITemplate<int>
{
    public int Level { get; set; }
    public int Power { get; set; }

    public int GetKey() => Level;
}

[Asset("LevelFightPower")]
public class LevelFightPowerData : TemplateDict<int, LevelFightPower>;
