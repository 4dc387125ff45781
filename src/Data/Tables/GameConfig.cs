/*
 * Maps a constant's name to its value as text, so a reader of numbers must parse it.
 */
namespace Orrin.Data.Tables;

/// <summary>A named constant of the game.</summary>
public class GameConfig : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Value { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("GameConfig")]
public class GameConfigData : TemplateDict<string, GameConfig>;
