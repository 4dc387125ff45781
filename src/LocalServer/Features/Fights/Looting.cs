using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// The items that monsters drop. They are drawn separately for each player who gets some. Clients report what a player picks up, and the
/// server checks that it was dropped for that player.
/// </summary>
internal sealed class Looting : IFeature
{
    private const string Copper = "COPPER";
    private const string OrdinaryDrop = "drop";

    /// <summary>Monsters drop equipment up to this many levels above their own.</summary>
    private const int MaxLevelsAbove = 10;

    /// <summary>Items stay available for this many seconds longer than clients show them, since clients start to count later.</summary>
    private const int ExtraSeconds = 10;

    public void Register(FeatureTable features)
    {
        features.OnMonsterKilled(Drop, includesHelpers: true);

        // Clients forget the items when the player leaves a scene.
        features.OnSceneLoaded(static player => SendDrops(player, player.Id, player.State<DroppedItems>().Items));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, PickUp);
    }

    private static void Drop(Player player, Monster monster)
    {
        List<DroppedItem> items = [.. monster.Row.Loot
            .Where(loot => Random.Shared.NextDouble() * 100 < loot.Percent)
            .Select(loot => CreateItem(player, loot, monster.Level + MaxLevelsAbove))];
        if (monster.Row.Copper > 0)
            items.Add(new DroppedItem(Copper, monster.Row.Copper, () => Purse.Gain(player, monster.Row.Copper)));
        if (items.Count == 0)
            return;
        player.State<DroppedItems>().Items.AddRange(items);
        SendDrops(player, monster.Id, items);
    }

    private static void SendDrops(Player player, ObjectID from, List<DroppedItem> items)
    {
        if (items.Count == 0)
            return;
        object message = new();
        items.ForEach(item => item.LastMessage = message);
        player.World.After(TimeSpan.FromSeconds(player.World.Constant("itemDestroyTime") + ExtraSeconds),
            () => player.State<DroppedItems>().Items.RemoveAll(item => item.LastMessage == message));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP,
            [from, OrdinaryDrop, .. items.SelectMany(item => (object[])[item.Key, item.Count])]);
    }

    private static DroppedItem CreateItem(Player player, Loot loot, int level)
    {
        string id = WornEquipment.BestFor(player, loot.Item, level) is { } piece
            ? EquipClientData.WithQuality(piece.strID, loot.Quality)
            : loot.Item;
        return new DroppedItem($"{id}-{loot.Quality}", loot.Count, () => Bag.Add(player, id, loot.Count, loot.Quality));
    }

    /// <summary>If the bag is full, the item remains available.</summary>
    private static void PickUp(Player player, Request request)
    {
        List<DroppedItem> items = player.State<DroppedItems>().Items;
        (string key, int count) = (request.Text(), request.Int());
        if (items.Find(item => item.Key == key && item.Count == count) is { } found && found.Take())
            items.Remove(found);
    }

    private sealed record DroppedItem(string Key, int Count, Func<bool> Take)
    {
        /// <summary>Stands for the latest message about the item. Each message makes it available for the full time again.</summary>
        public object? LastMessage { get; set; }
    }

    private sealed class DroppedItems
    {
        public List<DroppedItem> Items { get; } = [];
    }
}
