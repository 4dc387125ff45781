/*
 * Finds a role's primary attributes directly by level, since the key is the level and not a
 * separate id.
 */
namespace Orrin.Data.Tables;

/// <summary>A role's primary attributes at a level.</summary>
public class LevelProp : ITemplate<int>
{
    public int Level { get; set; }
    public int Strength { get; set; }
    public int Sta { get; set; }
    public int Dex { get; set; }

    public int GetKey() => Level;
}

[Asset("PropPack/LevelProp")]
public class LevelPropData : TemplateDict<int, LevelProp>;
