using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>What comes to a scene now and then, such as a shower: a row for each scene.</summary>
public abstract class Occasion : ITemplate<int>
{
    /// <summary>The scene.</summary>
    public int Id { get; set; }

    /// <summary>Minutes from the first player's arrival until it comes, from one time to the next, and until it is over.</summary>
    public double First { get; set; }
    public double Every { get; set; }
    public double Lasts { get; set; }

    public int GetKey() => Id;

    /// <summary>Keeps the times of all rows of a table.</summary>
    /// <param name="begin">Lets it come, and answers what ends it.</param>
    internal static void Follow<TTable, TRule>(FeatureTable features, Func<GameWorld, Scene, TRule, Action> begin)
        where TTable : TemplateDict<int, TRule>
        where TRule : Occasion
    {
        HashSet<Scene> known = [];
        features.OnReady(player =>
        {
            if (player.Scene is { Run: null } scene && known.Add(scene) && player.World.Rules.Get<TTable>().Find(scene.Number) is { } rule)
                player.World.After(TimeSpan.FromMinutes(rule.First), () => Begin(player.World, scene, rule));
        });

        void Begin(GameWorld world, Scene scene, TRule rule)
        {
            world.After(TimeSpan.FromMinutes(rule.Every), () => Begin(world, scene, rule));
            world.After(TimeSpan.FromMinutes(rule.Lasts), begin(world, scene, rule));
        }
    }
}
