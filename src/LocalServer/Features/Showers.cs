using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>A shower that passes over a scene now and then.</summary>
public sealed class ShowerRule : ITemplate<int>
{
    /// <summary>The scene.</summary>
    public int Id { get; set; }

    /// <summary>A row of the client's table "Weather".</summary>
    public int Weather { get; set; }

    /// <summary>Minutes from the first player's arrival until the first shower, from one to the next, and until it has passed.</summary>
    public double First { get; set; }
    public double Every { get; set; }
    public double Lasts { get; set; }

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class Showers : TemplateDict<int, ShowerRule>;

/// <summary>Lets it rain, by the table <see cref="Showers"/>.</summary>
internal sealed class Rainmaker : IFeature
{
    private readonly HashSet<Scene> known = [];

    public void Register(FeatureTable features) => features.OnReady(player =>
    {
        if (player.Scene is { } scene && known.Add(scene) && player.World.Rules.Get<Showers>().Find(scene.Number) is { } rule)
            player.World.After(TimeSpan.FromMinutes(rule.First), () => Begin(player.World, scene, rule));
    });

    private static void Begin(GameWorld world, Scene scene, ShowerRule rule)
    {
        scene.Set(ObjPropDefine.PropWeather, rule.Weather);
        world.After(TimeSpan.FromMinutes(rule.Lasts), () => scene.Set(ObjPropDefine.PropWeather, 0));
        world.After(TimeSpan.FromMinutes(rule.Every), () => Begin(world, scene, rule));
    }
}
