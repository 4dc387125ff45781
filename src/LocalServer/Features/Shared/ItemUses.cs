using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Lets players use the items of their bag that have a row in <see cref="UseRules"/>.</summary>
internal sealed class ItemUses : IFeature
{
    public void Register(FeatureTable features)
        => features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, Use);

    private static void Use(Player player, Request request)
    {
        var contents = new List<(string Id, int Number)>();
        int sentBefore = player.SentMessageCount;
        bool isUsed = TryUse(player, request.Text(), request.Int(), contents);
        if (!isUsed)
            Refusals.ShowNow(player);

        // No further message is needed if the player sees the content of a box, or was told why the item can't be used.
        if (contents.Count > 0)
            Show(player, contents);
        else if (isUsed || player.SentMessageCount == sentBefore)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, 0, 0, isUsed);
    }

    private static bool TryUse(Player player, string uniqueId, int count, List<(string Id, int Number)> contents)
    {
        if (Bag.Find(player, uniqueId) is not { } item || count > Bag.AmountOf(item)
            || player.World.Rules.Get<UseRules>().Find(Bag.IdOf(item)) is not { } rule)
            return false;

        if (rule.Heals && !player.IsDead && player.HP >= player.MaxHP)
            Notices.Show(player, "drink_well");
        else if (rule.Heals && !Fighting.CanUsePotion(player, 1))
            Notices.Show(player, player.Duel is null ? "drink_rests" : "drink_duel");
        if (rule.Key.Length > 0 && Bag.CountOf(player, rule.Key) == 0)
            Refusals.NoteMissingItem(player, rule.Key);
        // Items are used one by one, as long as they have an effect and their keys last. A used item can make room for the content of the
        // next.
        int used = 0;
        while (used < count && CanUse(player, rule, used + 1) && TryUseOne(player, item, rule, contents))
            used++;
        return used > 0;
    }

    private static bool CanUse(Player player, UseRule rule, int count)
        => !player.IsDead
        && Bag.FindRow(player, rule.Id) is { } row && Refusals.HasLevel(player, row.iLimitLevel)
        && (rule.LendsMinutes == 0 || Fashions.LentBy(player, rule.Id) is not null)
        && (rule.Quest == 0 || (count == 1 && GuildWars.NightHunts.CanStartHunt(player)))
        && (!rule.Heals || (player.HP < player.MaxHP && Fighting.CanUsePotion(player, count)))
        && (rule.Wine == 0 || (count == 1 && Guilds.GuildEvening.CanDrink(player)))
        && (rule.Washes.Length == 0 || (count == 1 && player.Buffs.Exists(buff => buff.Rule.Id == rule.Washes)))
        && (rule.Key.Length == 0 || Bag.CountOf(player, rule.Key) > 0);

    /// <summary>Uses one item. Does nothing and returns false if there is no room for the content of a box.</summary>
    private static bool TryUseOne(Player player, Item item, UseRule rule, List<(string Id, int Number)> allContents)
    {
        (string Id, int Number)[] contents = rule.Draws.Length > 0 ? Draw(player, rule) : [];
        string spent = rule.Key.Length > 0 ? $"{rule.Id}:1,{rule.Key}:1" : $"{rule.Id}:1";
        string list = string.Join(',', contents.Select(static content => $"{content.Id}:{(IsPiece(content.Id) ? 1 : content.Number)}"));
        if (!Bag.CanGive(player, list, spent))
            return false;
        Bag.TakeFromStack(item, 1);
        if (rule.Key.Length > 0)
            Bag.TakeItems(player, rule.Key, 1);
        Grant(player, rule);
        foreach (var (id, number) in contents)
            Bag.Give(player, id, IsPiece(id) ? 1 : number, IsPiece(id) ? number : 0);
        if (contents.Length > 0 && rule.Copper > 0)
            allContents.Add(("CapitalCopper", rule.Copper));
        allContents.AddRange(contents);
        return true;
    }

    private static void Grant(Player player, UseRule rule)
    {
        if (rule.Heals)
        {
            CombatActions.Heal(player, rule.Heal + (player.MaxHP * rule.HealPercent / 100));
            Fighting.StartPotionCooldown(player);
        }
        if (rule.Copper > 0)
            Purse.Gain(player, rule.Copper);
        if (rule.Quest > 0)
            Quests.Quests.GiveAndLead(player, rule.Quest);
        if (rule.Wine > 0)
            Guilds.GuildEvening.DrinkWine(player, rule.Wine);
        if (rule.Washes.Length > 0)
            Buffs.Remove(player, rule.Washes);
        if (rule.LendsMinutes > 0)
            Fashions.Lend(player, Fashions.LentBy(player, rule.Id)!, TimeSpan.FromMinutes(rule.LendsMinutes));
    }

    /// <summary>Draws the content of a box. For equipment, the number is its quality.</summary>
    private static (string Id, int Number)[] Draw(Player player, UseRule rule)
        => [.. TemplateUtilTools.FormatKeyNumber(rule.Draws[Random.Shared.Next(rule.Draws.Length)].Replace("{job}", $"{player.Career}"),
            [','], [':']).Select(static entry => (entry.Key, entry.Value))];

    /// <summary>
    /// Shows the content of all boxes that were opened. Each piece of equipment is listed by itself, other items are added up.
    /// </summary>
    private static void Show(Player player, List<(string Id, int Number)> contents)
    {
        var otherItems = contents.Where(static content => !IsPiece(content.Id)).GroupBy(static content => content.Id,
            static content => content.Number);
        object[] values =
        [
            .. contents.Where(static content => IsPiece(content.Id)).Concat(otherItems.Select(static group => (group.Key, group.Sum())))
                .SelectMany(static content => (object[])[content.Item1, content.Item2]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, [0, values.Length, .. values]);
    }

    private static bool IsPiece(string id) => id.StartsWith("Equip", StringComparison.Ordinal);
}

/// <summary>The effects of using an item.</summary>
public sealed class UseRule : ITemplate<string>
{
    public string Id { get; set; } = "";

    public int Heal { get; set; }

    /// <summary>In percent of the full health.</summary>
    public int HealPercent { get; set; }

    public int Copper { get; set; }

    /// <summary>The quest that the item starts: a hunt for the player's guild.</summary>
    public int Quest { get; set; }

    /// <summary>For how many minutes it lends the fashion that has this item as its price.</summary>
    public int LendsMinutes { get; set; }

    /// <summary>Wine for a guild's feast. A higher number gives more experience.</summary>
    public int Wine { get; set; }

    /// <summary>A buff that it removes.</summary>
    public string Washes { get; set; } = "";

    /// <summary>Another item that is needed, such as a key. Each use takes one of it.</summary>
    public string Key { get; set; } = "";

    /// <summary>
    /// The possible contents of a box, of which one is drawn. Each is a list "id:count,id:count", with the quality in place of the count
    /// for equipment. {job} stands for the number of the player's career.
    /// </summary>
    public string[] Draws { get; set; } = [];

    internal bool Heals => Heal + HealPercent > 0;

    public string GetKey() => Id;
}

/// <summary>The effects of using items. Only the server reads this table.</summary>
public sealed class UseRules : TemplateDict<string, UseRule>;
