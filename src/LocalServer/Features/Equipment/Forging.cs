/*
 * Handles three requests that work on the player's bag: forging a piece from a drawing, smelting
 * pieces for ember dust and experience, and composing materials. Each handler checks its request
 * and returns early when a check fails; only after that does it take anything or hand out a
 * result. Forging and composing check for bag room before they call Price.Pay, because nothing
 * here gives a payment back. Smelting also raises a smelting level through GainExperience, and
 * that level's row in SmeltLevelPropData adds to the player's attributes.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>Forges new pieces from drawings, smelts old ones, and composes better materials from simple ones.</summary>
internal sealed class Forging : IFeature
{
    private const int SmeltSubMessage = 1;
    /// <summary>
    /// Also an index into s_leftovers, for when DrawingFor finds no usable drawing, so it must stay
    /// within that array.
    /// </summary>
    private const int MinQualityForDrawing = (int)ItemQuality.Purple;
    private const double DrawingChance = 0.3;
    private const int DrawingLevelRange = 20;

    // The materials from smelting, by the piece's quality.
    private static readonly string[] s_leftovers =
        ["Item2020001", "Item2020001", "Item2020003", "Item2020002", "Item2020004", "Item2020005"];

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, C2S_Forging_SubMsg.C2S_FORGING_SUBMSG_EXECUTE, Forge);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, Smelt);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_COMPOSE_ITEM, ComposeItem);
        // Going through SetExperience also gives SmeltUpgradeExp its first value: 100 if level 1
        // has a row, otherwise 0.
        features.OnNewRole(player => SetExperience(player, 0, 0));
        features.AddAttributes(player =>
            player.World.Tables.Get<SmeltLevelPropData>().Find(player.Get(ObjPropDefine.PropSmeltLevel, 0)) is { } pack ? [pack] : []);
    }

    /// <summary>
    /// The drawing's own item row decides the quality of the forged piece. An unknown drawing or
    /// one for other careers ends the request without an answer.
    /// </summary>
    private static void Forge(Player player, Request request)
    {
        if (player.World.Tables.Get<EquipForgingData>().Find(request.Text()) is not { } drawing
            || !drawing.JobLimit.Contains($"{player.Career}", StringComparison.Ordinal)
            || Bag.FindRow(player, drawing.Drawing) is not { } row)
            return;
        string[] outputs = drawing.OutputEquip.Split(',');
        // More than two outputs means one for each career, counted from 1: with "a,b,c,d" and
        // career 2 the piece is "b". With one or two outputs, the first is used for all careers.
        string piece = EquipClientData.WithQuality(outputs.Length > 2 ? outputs[player.Career - 1] : outputs[0], row.iColorLevel);
        Dictionary<string, int> costs = drawing.castCostDic;
        costs.Remove("CapitalSmelt", out int emberDust);
        // Both HasRoomAfter and Price.Pay take the items as text: A with 2 and B with 1 become
        // "A:2,B:1".
        string items = string.Join(',', costs.Select(static cost => $"{cost.Key}:{cost.Value}"));
        // The room is checked first, counting the items that the payment will take away. Pay comes
        // last in the condition because it already takes the price when it succeeds.
        if (!Bag.HasRoomAfter(player, items, piece, 1) || Price.Pay(player, Currency.Smelt, emberDust, items) != Payment.Done)
            return;
        Bag.Add(player, piece, 1, row.iColorLevel);
        Merchants.OnPieceForged(player, piece, row.iColorLevel);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, S2C_FORGING_SUBMSG.S2C_FORGING_SUBMSG_SUCCESS);
    }

    /// <summary>Smelts pieces. Each gives ember dust, smelting experience, and a material or a drawing.</summary>
    private static void Smelt(Player player, Request request)
    {
        if (request.Int() != SmeltSubMessage)
            return;
        var pieces = new HashSet<Item>();
        // The rest of the request is a list of item ids of any length. Ids that aren't in the bag
        // or aren't equipment are skipped, and the set keeps a repeated item from being smelted
        // twice.
        while (request.RemainingCount > 0)
        {
            if (Bag.Find(player, request.Text()) is { } item && Bag.FindRow(player, Bag.IdOf(item)) is EquipItemInfo)
                pieces.Add(item);
        }
        if (pieces.Count is 0 or > Limits.SmeltCount)
            return;
        var gained = new List<object>();
        int percent = 100
            + player.World.Tables.Get<VipRightData>().GetVipMaxTimes("vip_SMELT_INC_RATE", player.Get(ObjPropDefine.PropVipLevel, 0));
        foreach (Item piece in pieces)
        {
            // Both values are read before TakeFromStack, so they don't depend on what is left of
            // the item afterwards.
            int quality = piece.Get("ColorLevel", 0), level = Bag.FindRow(player, Bag.IdOf(piece))!.iLimitLevel;
            Bag.TakeFromStack(piece, 1);
            // The product is divided by 100 last, so that little is lost to rounding. Quality 3,
            // level 20 and 110 percent give 4 * 25 * 110 / 100 = 110 ember dust. The bonus doesn't
            // apply to the experience, which is 4 * 30 = 120.
            Purse.Change(player, Currency.Smelt, (quality + 1) * (5 + level) * percent / 100);
            GainExperience(player, (quality + 1) * (10 + level));
            string item = quality >= MinQualityForDrawing && Random.Shared.NextDouble() < DrawingChance
                ? DrawingFor(player)
                : s_leftovers[quality];
            Bag.Give(player, item, 1);
            // The client gets three values for each smelted piece: the item gained, its quality
            // and the amount 1. The gained item must have a row.
            gained.AddRange([item, Bag.FindRow(player, item)!.iColorLevel, 1]);
        }
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_SMELT);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_SMELT, [SmeltSubMessage, pieces.Count, .. gained]);
    }

    /// <summary>
    /// A random drawing that the player can use, or a material if there is none. Drawings far below the player's level are left out.
    /// </summary>
    private static string DrawingFor(Player player)
    {
        // Items without a row give no level and drop out. The lower bound is exclusive: a player
        // of level 60 gets drawings of levels 41 to 60.
        string[] usable = [.. player.World.Tables.Get<EquipForgingData>().GetAll()
            .Where(drawing => drawing.JobLimit.Contains($"{player.Career}", StringComparison.Ordinal)
                && Bag.FindRow(player, drawing.Drawing)?.iLimitLevel is { } level && level <= player.Level
                && level > player.Level - DrawingLevelRange)
            .Select(static drawing => drawing.Drawing)];
        return usable.Length == 0 ? s_leftovers[MinQualityForDrawing] : usable[Random.Shared.Next(usable.Length)];
    }

    /// <summary>
    /// One gain can raise several levels, and the rest carries over. If rows exist up to level 3,
    /// level 0 with 90 points and a gain of 200 has 290: minus 100 is 190 at level 1, minus 160 is
    /// 30 at level 2. At the highest level the needed amount is 0, which ends the loop while
    /// experience still adds up.
    /// </summary>
    private static void GainExperience(Player player, int experience)
    {
        int level = player.Get(ObjPropDefine.PropSmeltLevel, 0);
        long now = player.Get(ObjPropDefine.SmeltCurExp, 0L) + experience;
        for (long needed = ExperienceAfter(player, level); needed > 0 && now >= needed; needed = ExperienceAfter(player, ++level))
            now -= needed;
        SetExperience(player, level, now);
        Attributes.Recalculate(player);
    }

    /// <summary>Clients read the level again when the experience changes, so the experience is set last.</summary>
    private static void SetExperience(Player player, int level, long experience)
    {
        player.Set(ObjPropDefine.PropSmeltLevel, level);
        player.Set(ObjPropDefine.SmeltUpgradeExp, ExperienceAfter(player, level));
        player.Set(ObjPropDefine.SmeltCurExp, experience);
    }

    /// <summary>The experience for the next level; 0 at the highest one.</summary>
    private static long ExperienceAfter(Player player, int level) =>
        player.World.Tables.Get<SmeltLevelPropData>().Find(level + 1) is null ? 0 : 100 + (60L * level);

    /// <summary>Uses as many bound and unbound items as the player has chosen.</summary>
    private static void ComposeItem(Player player, Request request)
    {
        string material = request.Text();
        int bound = request.Int(), unbound = request.Int();
        // Added as long, because two large int values would overflow before the check against
        // int.MaxValue.
        long count = (long)bound + unbound;
        if (player.World.Tables.Get<ItemComposeData>().Find(material) is not { } recipe || bound < 0 || unbound < 0
            || count is 0 or > int.MaxValue || count % recipe.ConsumeNum != 0)
            return;
        (Item Stack, int Count)[] used =
            [.. Bag.Choose(player, material, bound, isBound: true), .. Bag.Choose(player, material, unbound, isBound: false)];
        // Choose can return fewer items than asked for, so the sum shows whether the player really
        // has enough of both kinds.
        if (used.Sum(static part => part.Count) < count)
        {
            Refusals.NoteMissingItem(player, material);
            return;
        }
        // Only stacks that are used up free a slot: taking 10 from a stack of 10 does, taking 10
        // from 25 doesn't. With a ConsumeNum of 4, 12 materials make 3 items.
        int made = (int)(count / recipe.ConsumeNum), freedSlots = used.Count(static part => part.Count == Bag.AmountOf(part.Stack));
        // Pay gets only the money here. It would take items by id alone, while the player has
        // chosen how many bound and unbound ones to use, so the chosen stacks are reduced one by
        // one below.
        if (!Bag.HasRoomAfter(player, freedSlots, recipe.ID, made)
            || Price.Pay(player, Currency.Copper, (long)made * recipe.ConsumeCapital) != Payment.Done)
            return;
        foreach ((Item stack, int taken) in used)
            Bag.TakeFromStack(stack, taken);
        Bag.Add(player, recipe.ID, made);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, new WideStr(recipe.ID));
    }
}
