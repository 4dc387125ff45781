using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// What monsters leave lies on the ground: all who had a hand in it, and their teams, find something of their own. Clients say what they
/// pick up; only what has fallen counts.
/// </summary>
internal sealed class Looting : IFeature
{
    private const string Copper = "COPPER";
    private const string OrdinaryDrop = "drop";

    /// <summary>Monsters have pieces up to so many levels above their own.</summary>
    private const int Beyond = 10;

    /// <summary>It can be taken for so many seconds longer than clients show it, since they begin later.</summary>
    private const int Leeway = 10;

    public void Register(FeatureTable features)
    {
        features.OnKill(Drop, isForAll: true);

        // A client that comes back has forgotten what lies there, and who left it.
        features.OnReady(static player => Tell(player, player.Id, player.State<Ground>().Things));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, PickUp);
    }

    private static void Drop(Player player, Monster monster)
    {
        List<Thing> things = [.. monster.Row.Loot
            .Where(loot => Random.Shared.NextDouble() * 100 < loot.Percent)
            .Select(loot => Make(player, loot, monster.Level + Beyond))];
        if (monster.Row.Copper > 0)
            things.Add(new Thing(Copper, monster.Row.Copper, () => Purse.Gain(player, monster.Row.Copper)));
        if (things.Count == 0)
            return;
        player.State<Ground>().Things.AddRange(things);
        player.World.After(TimeSpan.FromSeconds(player.World.Constant("itemDestroyTime") + Leeway),
            () => player.State<Ground>().Things.RemoveAll(things.Contains));
        Tell(player, monster.Id, things);
    }

    private static void Tell(Player player, ObjectID from, List<Thing> things)
    {
        if (things.Count > 0)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP,
                [from, OrdinaryDrop, .. things.SelectMany(thing => (object[])[thing.Key, thing.Count])]);
    }

    private static Thing Make(Player player, Loot loot, int level)
    {
        string id = WornEquipment.BestFor(player, loot.Item, level) is { } piece
            ? EquipClientData.WithQuality(piece.strID, loot.Quality)
            : loot.Item;
        return new Thing($"{id}-{loot.Quality}", loot.Count, () => Bag.Add(player, id, loot.Count, loot.Quality));
    }

    /// <summary>A full bag leaves it on the ground.</summary>
    private static void PickUp(Player player, Request request)
    {
        List<Thing> ground = player.State<Ground>().Things;
        (string key, int count) = (request.Text(), request.Int());
        if (ground.Find(thing => thing.Key == key && thing.Count == count) is { } found && found.Take())
            ground.Remove(found);
    }

    private sealed record Thing(string Key, int Count, Func<bool> Take);

    private sealed class Ground
    {
        public List<Thing> Things { get; } = [];
    }
}
