namespace Orrin.Client.Features.Character;

/// <summary>What the server tells of a player by the names of his properties; only what was asked for.</summary>
public sealed record PlayerQueryInfo(string Name, IReadOnlyDictionary<string, string> Properties)
{
    public int GetInt32(string property, int missing = 0) => UtilTools.IntParse(Properties.GetValueOrDefault(property), missing);

    public string GetString(string property) => Properties.GetValueOrDefault(property, "");
}
