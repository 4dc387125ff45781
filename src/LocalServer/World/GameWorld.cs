using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>All scenes and everybody in them. Everything here happens on the server's thread.</summary>
public sealed class GameWorld
{
    // The high half of every identity, so that none is mistaken for a view or a slot.
    private const uint IdentityGroup = 1;

    private readonly Dictionary<int, Scene> scenes = [];

    /// <summary>Copies of scenes, each for some players alone.</summary>
    private readonly List<Scene> retreats = [];

    private readonly ServerLoop loop;
    private readonly ILookup<int, Inhabitant> inhabitants;
    private uint lastSerial;

    internal GameWorld(ServerLoop loop, string content)
    {
        this.loop = loop;
        Tables = new TableSource(content);
        Rules = new TableSource(Path.Combine(content, "Server"));
        inhabitants = Rules.Get<Townsfolk>().GetAll().Concat<Inhabitant>(Rules.Get<Travellers>().GetAll()).ToLookup(one => one.Scene);
    }

    /// <summary>The game's tables, as their authors wrote them.</summary>
    public TableSource Tables { get; }

    /// <summary>The tables that only servers know: who lives where, monsters, what skills do.</summary>
    public TableSource Rules { get; }

    /// <summary>Where new roles begin.</summary>
    public Scene FirstScene => Scene(Constant("NewComerScene")) ?? throw new InvalidOperationException("The scene of new roles is missing.");

    /// <summary>Everybody who plays at the moment.</summary>
    public IReadOnlyList<Player> Players => [.. AllScenes.SelectMany(scene => scene.Players)];

    /// <summary>Everybody in all scenes that were entered so far.</summary>
    internal IEnumerable<Body> Bodies => AllScenes.SelectMany(scene => scene.Bodies);

    /// <inheritdoc cref="ServerOptions.ShowsFilms"/>
    public bool ShowsFilms { get; init; } = true;

    /// <summary>Hears the number of each order that a player has paid.</summary>
    public Action<string>? OrderPaid { get; set; }

    /// <summary>Those who look like players. Nobody else may be called like them.</summary>
    internal IEnumerable<string> NamesOfTravellers => inhabitants.SelectMany(scene => scene).OfType<Traveller>().Select(traveller => traveller.Name);

    internal FeatureTable Features { get; set; } = null!;

    /// <summary>Gives a role another name; false when it can't have that one.</summary>
    internal Func<Player, string, bool> Rename { get; set; } = static (_, _) => false;

    internal Descriptions Descriptions { get; } = new();

    private IEnumerable<Scene> AllScenes => scenes.Values.Concat(retreats);

    /// <summary>A number among the game's constants; 0 when it is missing.</summary>
    public int Constant(string name)
        => int.TryParse(Tables.Get<GameConfigData>().GetTemplate(name)?.Value, CultureInfo.InvariantCulture, out int value) ? value : 0;

    /// <summary>The scene with that number in the scene table, peopled, or null.</summary>
    public Scene? Scene(int number)
    {
        if (scenes.TryGetValue(number, out Scene? known))
            return known;
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;

        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        scenes.Add(number, scene);
        foreach (Inhabitant inhabitant in inhabitants[number])
            Walker.Settle(this, scene, inhabitant);
        return scene;
    }

    /// <summary>An empty copy of a scene for some players alone, until <see cref="Close"/>; null when there is no scene of that number.</summary>
    public Scene? Open(int number)
    {
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;
        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        retreats.Add(scene);
        return scene;
    }

    /// <summary>Ends such a copy, once its players have left.</summary>
    public void Close(Scene retreat)
    {
        retreats.Remove(retreat);
        foreach (Body left in retreat.Bodies.ToArray())
            retreat.Remove(left);
    }

    /// <summary>Somebody new, who appears to the players once added to a scene.</summary>
    public Body CreateBody(BodyKind kind)
    {
        var body = new Body(Descriptions, NewId());
        body.Set(ObjPropDefine.PropType, kind);
        return body;
    }

    /// <summary>Somebody of the tables of NPCs, who stays at a place. A monster fights there, and doesn't come back once it is dead.</summary>
    public Body Summon(string config, Scene scene, Place place)
    {
        var one = new Townsman { Config = config, Scene = scene.Number, Path = [[place.X, place.Y, place.Z]], Facing = place.Facing, Returns = false };
        one.Init();
        return Walker.Settle(this, scene, one);
    }

    /// <summary>Runs the action after a while.</summary>
    public void After(TimeSpan delay, Action action) => loop.After(delay, action);

    internal ObjectID NewId()
    {
        ObjectID id = default;
        id.Set(IdentityGroup, ++lastSerial);
        return id;
    }
}
