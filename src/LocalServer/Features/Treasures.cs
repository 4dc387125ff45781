using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Treasure boxes that appear in a scene now and then.</summary>
public sealed class TreasureRule : SceneEvent
{
    /// <summary>Where they stand: x, y and z of each.</summary>
    public float[][] Places { get; set; } = [];

    /// <summary>Each box holds one of these, see <see cref="Shared.Awards"/>.</summary>
    [ItemKey] public string[] Awards { get; set; } = [];
}

/// <summary>Only the server reads this table.</summary>
public sealed class Treasures : TemplateDict<int, TreasureRule>;

/// <summary>
/// Adds treasure boxes to the scenes, by the table <see cref="Treasures"/>. The first player who opens a box gets its content.
/// </summary>
internal sealed class TreasureBoxes : IFeature
{
    private const string Box = "treasure_box";
    private const float MaxDistance = 10;

    private static readonly TimeSpan s_removalDelay = TimeSpan.FromSeconds(1);

    private readonly HashSet<Entity> _open = [];

    public void Register(FeatureTable features)
    {
        SceneEvent.Schedule<Treasures, TreasureRule>(features, AddBoxes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, ClientMessage.Open, (player, request) => OpenBox(player, request.Id()));
    }

    private static Action AddBoxes(GameWorld world, Scene scene, TreasureRule rule)
    {
        Entity[] boxes = [.. rule.Places.Select(place => world.Spawn(Box, scene, new Position(place[0], place[1], place[2], 0)))];
        SendToAll(world, BoxMessage.Appeared, scene.Number);
        return () => Array.ForEach(boxes, scene.Remove);
    }

    private void OpenBox(Player player, ObjectID id)
    {
        if (player.Scene is not { } scene || player.World.Rules.Get<Treasures>().Find(scene.Number) is not { } rule
            || scene.Entities.FirstOrDefault(entity => entity.Id.Equals(id)) is not { } box || box.Get(ObjPropDefine.PropConfig, "") != Box
            || _open.Contains(box)
            || box.Position.DistanceTo(player.Position) > MaxDistance || !Awards.TryGive(player, Random.Shared.GetItems(rule.Awards, 1)[0]))
            return;
        _open.Add(box);
        box.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, [BoxMessage.Opened, id]));
        SendToAll(player.World, BoxMessage.Found, new WideStr(player.Name), scene.Number);
        player.World.After(s_removalDelay, () =>
        {
            scene.Remove(box);
            _open.Remove(box);
        });
    }

    private static void SendToAll(GameWorld world, params object[] values)
    {
        foreach (Player player in world.Players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, values);
    }

    private enum ClientMessage
    {
        Open = 1,
    }

    private enum BoxMessage
    {
        Found,
        Appeared,
        Opened,
    }
}
