using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// The items that monsters drop. The killer gets items of his own, and so does everybody near by who has damaged the monster, or is in a
/// team with one of them. Clients report what a player picks up, and the server checks that it has been dropped for him.
/// </summary>
internal sealed class Looting : IFeature
{
    private const string Copper = "COPPER";
    private const string OrdinaryDrop = "drop";

    /// <summary>Monsters drop equipment up to this many levels above their own.</summary>
    private const int Beyond = 10;

    /// <summary>Items stay available for this many seconds longer than clients show them, since clients start to count later.</summary>
    private const int Leeway = 10;

    public void Register(FeatureTable features)
    {
        features.OnMonsterKilled(Drop, includesHelpers: true);

        // After a scene has loaded, the client no longer knows which items are there.
        features.OnSceneLoaded(static player => Tell(player, player.Id, player.State<Ground>().Things));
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

    /// <summary>If the bag is full, the item stays on the ground.</summary>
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
