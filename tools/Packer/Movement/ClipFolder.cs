using System.Linq;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Movement;

/// <summary>A folder from which the game loads clips.</summary>
/// <param name="Name">Below "Animation/".</param>
/// <param name="Sources">The folders of its pose files below "content/Animation"; the first that has a movement wins.</param>
/// <param name="Movements">The movements that it needs; empty for all.</param>
public sealed record ClipFolder(string Name, Func<Poser> Poser, string[] Sources, string[] Movements)
{
    /// <summary>Townsfolk never leap or swim.</summary>
    private static readonly string[] s_townsfolk =
    [
        "IdleT0", "RunT0", "IdleT7", "IdleT8", "IdleT9", "IdleT10", "IdleT11", "IdleT12", "IdleT13", "default", "Hurt", "Die", "kneel",
        "Showstreets", "Idle2",
    ];

    private static readonly string[] s_fighter = ["IdleT0", "RunT0", "Walk", "IdleT2", "RunT2", "attack1", "attack2", "attack3", "skill1",
        "Hurt", "Hit_Left", "Hit_Right", "Down", "Fly", "Float", "Die", "default"];

    private static readonly string[] s_partner = [.. s_fighter, "skill2", "skill3", "skill4", "Show"];

    private static readonly string[] s_animal = ["IdleT0", "RunT0", "Walk", "attack1", "attack2", "attack3", "Hurt", "Die", "default"];
    private static readonly string[] s_mount = ["IdleT0", "RunT0", "fadeIn", "fadeOut"];

    public static IReadOnlyList<ClipFolder> All { get; } =
    [
        .. Cast.Heroes.Select(hero => new ClipFolder(hero.Clips, () => new PersonPoser(hero.Physique, hero.Sling),
            [hero.Clips, hero.Clips.Split('/')[0], $"People/{hero.Clips.Split('/')[1]}", "People"], [])),
        new("Town/Man", () => new PersonPoser(Physique.Man), ["Town", "People"], s_townsfolk),
        new("Town/Women", () => new PersonPoser(Physique.Woman), ["Town/Women", "Town", "People"], s_townsfolk),
        new("Town/Elder", () => new PersonPoser(Physique.Man), ["Town/Elder", "Town", "People"], s_townsfolk),
        new("Town/Child", () => new PersonPoser(Physique.Child), ["Town/Child", "Town", "People"], s_townsfolk),
        new("Guard/Man", () => new PersonPoser(Physique.Man), ["Guard", "Vanguard", "Town", "People"], s_fighter),
        new("Bandit/Man", () => new PersonPoser(Physique.Man),
            ["Bandit", "Slayer", "People"], [.. s_fighter, "skill2", "skill3", "skill4", "kneel", "Yinji3_CG"]),
        new("Partner/Blade", () => new PersonPoser(Physique.Woman), ["Partner", "Slayer", "People/Women", "People"], s_partner),
        new("Partner/Pole", () => new PersonPoser(Physique.Man), ["Partner", "Vanguard", "People"], s_partner),
        new("Partner/Bell", () => new PersonPoser(Physique.Man), ["Partner/Bell", "Partner", "Recluse", "People"], s_partner),
        .. Cast.Animals.Select(Of),
    ];

    public bool IsMount { get; init; }

    /// <summary>The bool that the game sets while the body moves.</summary>
    public string MoveParameter => IsMount ? "running" : "MoveState";

    /// <summary>The folder of an animal is named after its model.</summary>
    public static ClipFolder Of(Animal animal) =>
        new(animal.Clips, animal.MakePoser, [animal.Gait, "Beast"], animal.IsMount ? s_mount : s_animal) { IsMount = animal.IsMount };

    /// <summary>The pose files that may define a movement; the first that exists wins.</summary>
    public IEnumerable<string> FilesOf(string movement) => Sources.Select(folder => $"content/Animation/{folder}/{movement}.pose");

    public bool Needs(string movement) => Movements.Length == 0 || Movements.Contains(movement);
}
