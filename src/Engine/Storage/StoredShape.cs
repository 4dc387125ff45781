namespace Orrin.Engine.Storage;

/// <summary>
/// How a value lies in a stored file, written as a short text: a letter for plain values, "[" before the shape of a list's items, "{"
/// before those of a map's keys and values. A reader passes over values that it has no use for, and a member whose type
/// has changed counts as new.
/// </summary>
internal static class StoredShape
{
    public const char Whole = 'i';
    public const char Single = 'f';
    public const char Double = 'd';
    public const char Text = 't';
    public const char Reference = 'r';
    public const char Record = 'o';

    /// <summary>Plain memory behind its length in bytes, followed by the name of the type between commas.</summary>
    public const char Block = ',';
    public const char List = '[';
    public const char Map = '{';

    public static bool IsNumber(string shape) => shape is [Whole or Single or Double];

    public static int LengthOf(ReadOnlySpan<char> shape) => shape.Length == 0 ? 0 : shape[0] switch
    {
        Block => shape[1..].IndexOf(Block) + 2,
        List => 1 + LengthOf(shape[1..]),
        Map => 1 + LengthOf(shape[1..]) + LengthOf(shape[(1 + LengthOf(shape[1..]))..]),
        _ => 1,
    };
}
