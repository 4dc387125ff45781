using System.Linq;

namespace Orrin.LocalServer.Features.Welfare;

internal static class Draws
{
    /// <summary>Picks an entry at random, in proportion to its weight.</summary>
    public static T Pick<T>(IReadOnlyList<T> entries, Func<T, int> weightOf)
    {
        int roll = Random.Shared.Next(entries.Sum(weightOf));
        return entries.First(entry => (roll -= weightOf(entry)) < 0);
    }

    /// <summary>Picks an entry of a list such as "Item1010001:5,CapitalCopper:300". All have the same chance.</summary>
    public static string Pick(string list) => Pick(list.Split(','), static _ => 1);
}
