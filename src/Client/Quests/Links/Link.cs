namespace Orrin.Client.Quests.Links;

/// <summary>A link that the player follows.</summary>
/// <param name="ItemId">The item that the link is about, or "".</param>
/// <param name="Params">Depends on the target; often numbers, separated by colons.</param>
public sealed record Link(string ItemId, string Params)
{
    private readonly string[] _parts = Params.Split(':');

    /// <summary>All parts as numbers.</summary>
    public int[] Numbers => Params.Length == 0 ? [] : Array.ConvertAll(_parts, static part => UtilTools.IntParse(part));

    /// <summary>The first part.</summary>
    public int Number => this[0];

    /// <summary>A part as a number; 0 where there is none.</summary>
    public int this[int part] => part < _parts.Length ? UtilTools.IntParse(_parts[part]) : 0;
}
