using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Treasure boxes that stand in a scene now and then.</summary>
public sealed class TreasureRule : SceneEvent
{
    /// <summary>Where they stand: x, y and z of each.</summary>
    public float[][] Places { get; set; } = [];

    /// <summary>Each box holds one of these, see <see cref="Awards"/>.</summary>
    [ItemKey] public string[] Awards { get; set; } = [];
}

/// <summary>Only the server reads this table.</summary>
public sealed class Treasures : TemplateDict<int, TreasureRule>;

/// <summary>Puts treasure boxes into the scenes, by the table <see cref="Treasures"/>. Each belongs to the first who opens it.</summary>
internal sealed class TreasureBoxes : IFeature
{
    private const string Box = "treasure_box";
    private const float AtHand = 10;

    private static readonly TimeSpan s_opening = TimeSpan.FromSeconds(1);

    private readonly HashSet<Entity> _open = [];

    public void Register(FeatureTable features)
    {
        SceneEvent.Schedule<Treasures, TreasureRule>(features, Appear);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, Wish.Open, (player, request) => Take(player, request.Id()));
    }

    private static Action Appear(GameWorld world, Scene scene, TreasureRule rule)
    {
        Entity[] boxes = [.. rule.Places.Select(place => world.Spawn(Box, scene, new Position(place[0], place[1], place[2], 0)))];
        Tell(world, News.Appeared, scene.Number);
        return () => Array.ForEach(boxes, scene.Remove);
    }

    private void Take(Player player, ObjectID id)
    {
        if (player.Scene is not { } scene || player.World.Rules.Get<Treasures>().Find(scene.Number) is not { } rule
            || scene.Entities.FirstOrDefault(entity => entity.Id.Equals(id)) is not { } box || box.Get(ObjPropDefine.PropConfig, "") != Box
            || _open.Contains(box)
            || box.Position.DistanceTo(player.Position) > AtHand || !Awards.TryGive(player, Random.Shared.GetItems(rule.Awards, 1)[0]))
            return;
        _open.Add(box);
        box.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, [News.Opened, id]));
        Tell(player.World, News.Found, new WideStr(player.Name), scene.Number);
        player.World.After(s_opening, () =>
        {
            scene.Remove(box);
            _open.Remove(box);
        });
    }

    private static void Tell(GameWorld world, params object[] news)
    {
        foreach (Player player in world.Players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, news);
    }

    private enum Wish
    {
        Open = 1,
    }

    private enum News
    {
        Found,
        Appeared,
        Opened,
    }
}
