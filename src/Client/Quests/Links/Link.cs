namespace Orrin.Client.Quests.Links;

/// <summary>A link that the player follows, with the parameters of its row.</summary>
/// <param name="ItemId">The item in whose tip the link stood, or "".</param>
/// <param name="Params">Mostly numbers between colons: a tab, and a page on it.</param>
public sealed record Link(string ItemId, string Params)
{
    private readonly string[] _parts = Params.Split(':');

    /// <summary>All parts, if there are any.</summary>
    public int[] Numbers => Params.Length == 0 ? [] : Array.ConvertAll(_parts, static part => UtilTools.IntParse(part));

    /// <summary>The first part.</summary>
    public int Number => this[0];

    /// <summary>A part as a number; 0 where there is none.</summary>
    public int this[int part] => part < _parts.Length ? UtilTools.IntParse(_parts[part]) : 0;
}
