using Orrin.Packer.Modelling;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Characters;

/// <summary>The parts of a body that can be exchanged. The number selects the texture on a merged body.</summary>
public enum PartKind
{
    Body = 0,
    Head = 1,
    Weapon = 2,
}

/// <summary>Something to wear or to carry, of one or more pieces.</summary>
/// <param name="Name">Without the kind, which follows it in file names: "11_Body".</param>
/// <param name="Make">Makes each piece.</param>
public sealed record Outfit(string Name, PartKind Kind, Func<IEnumerable<(Skeleton Skeleton, ModelBuilder Model)>> Make)
{
    public static Outfit Of(string name, PartKind kind, Physique physique, Action<Tailor> make) => new(name, kind, () =>
    {
        var tailor = new Tailor(physique);
        make(tailor);
        return [(tailor.Skeleton, tailor.Model)];
    });
}

/// <summary>A character that players choose, with its first outfit. The game finds its files by these names.</summary>
/// <param name="Clips">Below "Animation/".</param>
public sealed record Hero(string Name, string Clips, Physique Physique, Sling Sling, Outfit Head, Outfit Body, Outfit Weapon)
{
    public IEnumerable<Outfit> Parts => [Head, Body, Weapon];
}

/// <summary>The people and animals of the game, and what players can wear and carry.</summary>
public static partial class Cast
{
    public static IReadOnlyList<Hero> Heroes { get; } = [.. MakeHeroes()];

    private static IEnumerable<Hero> MakeHeroes()
    {
        // The id that tables and the server use: the career's number and the sex's.
        foreach (var (career, number) in new[] { ("Vanguard", 1), ("Recluse", 2), ("Slayer", 3) })
            foreach (var (physique, sex, folder) in new[] { (Physique.Man, 1, "Man"), (Physique.Woman, 2, "Women") })
            {
                string id = $"{number}{sex}";
                yield return new(id, $"{career}/{folder}", physique, Armoury.SlingOf(career),
                    Outfit.Of(id, PartKind.Head, physique, tailor => Heads.Make(career, tailor)),
                    Outfit.Of(id, PartKind.Body, physique, tailor => Wardrobe.Dress(career, tailor)),
                    new(id, PartKind.Weapon, () => Armoury.Make(career)));
            }
    }
}
