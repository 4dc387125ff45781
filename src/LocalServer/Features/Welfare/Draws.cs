using System.Linq;

namespace Orrin.LocalServer.Features.Welfare;

internal static class Draws
{
    /// <summary>Draws one of several. What weighs twice as much comes twice as often.</summary>
    public static T OneOf<T>(IReadOnlyList<T> all, Func<T, int> weigh)
    {
        int drawn = Random.Shared.Next(all.Sum(weigh));
        return all.First(one => (drawn -= weigh(one)) < 0);
    }

    /// <summary>One entry of a list such as "Item1010001:5,CapitalCopper:300".</summary>
    public static string OneOf(string things) => OneOf(things.Split(','), static _ => 1);
}
