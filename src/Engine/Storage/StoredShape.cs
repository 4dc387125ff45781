namespace Orrin.Engine.Storage;

/// <summary>
/// The type of a stored value as a short text, such as "{t[i" for a map from texts to lists of integers. It lets a reader skip values that
/// it doesn't need, and tells when a member is stored differently now.
/// </summary>
internal static class StoredShape
{
    public const char Integer = 'i';
    public const char Single = 'f';
    public const char Double = 'd';
    public const char Text = 't';
    public const char Reference = 'r';
    public const char Record = 'o';

    /// <summary>
    /// A value that is stored as its length in bytes and its plain memory. In the shape, the type's name and size stand between two commas.
    /// </summary>
    public const char Block = ',';
    public const char List = '[';
    public const char Map = '{';

    public static bool IsNumber(string shape) => shape is [Integer or Single or Double];

    public static int LengthOf(ReadOnlySpan<char> shape) => shape.Length == 0 ? 0 : shape[0] switch
    {
        Block => shape[1..].IndexOf(Block) + 2,
        List => 1 + LengthOf(shape[1..]),
        Map => 1 + LengthOf(shape[1..]) + LengthOf(shape[(1 + LengthOf(shape[1..]))..]),
        _ => 1,
    };
}
