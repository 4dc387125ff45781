using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Something that happens in a scene again and again, such as a shower.</summary>
public abstract class SceneEvent : ITemplate<int>
{
    /// <summary>The number of the scene.</summary>
    public int Id { get; set; }

    /// <summary>Minutes from the first player's arrival to the first event.</summary>
    public double First { get; set; }

    /// <summary>Minutes from the beginning of one event to that of the next.</summary>
    public double Every { get; set; }

    /// <summary>The duration in minutes.</summary>
    public double Lasts { get; set; }

    public int GetKey() => Id;

    /// <summary>Runs the events of a table at their times.</summary>
    /// <param name="begin">Starts the event. Returns the action that ends it.</param>
    internal static void Schedule<TTable, TRule>(FeatureTable features, Func<GameWorld, Scene, TRule, Action> begin)
        where TTable : TemplateDict<int, TRule>
        where TRule : SceneEvent
    {
        HashSet<Scene> scheduled = [];
        features.OnSceneLoaded(player =>
        {
            if (player.Scene is { Run: null } scene && scheduled.Add(scene)
                && player.World.Rules.Get<TTable>().Find(scene.Number) is { } rule)
                player.World.After(TimeSpan.FromMinutes(rule.First), () => Begin(player.World, scene, rule));
        });

        void Begin(GameWorld world, Scene scene, TRule rule)
        {
            world.After(TimeSpan.FromMinutes(rule.Every), () => Begin(world, scene, rule));
            world.After(TimeSpan.FromMinutes(rule.Lasts), begin(world, scene, rule));
        }
    }
}
