namespace Orrin.Client.Features.Character;

/// <summary>The server's answer to a query about a player.</summary>
public sealed record PlayerQueryInfo(string Name, IReadOnlyDictionary<string, string> Properties)
{
    public int GetInt32(string property, int missing = 0) => UtilTools.IntParse(Properties.GetValueOrDefault(property), missing);

    public string GetString(string property) => Properties.GetValueOrDefault(property, "");
}
