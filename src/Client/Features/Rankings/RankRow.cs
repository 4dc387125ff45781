using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>Somebody's place in a list, and what has brought him there.</summary>
public sealed record RankRow(int Place, string Name, int Job, int Sex, int Nation, int Score)
{
    /// <param name="at">Where the row begins among the values of the message.</param>
    public static RankRow Read(string list, ValueList cells, int at) => new(
        cells.GetInt32(at + 1), cells.GetWideStr(at + 2), cells.GetInt32(at + 3), cells.GetInt32(at + 4), cells.GetInt32(at + 5), cells.GetInt32(at + 6));
}
