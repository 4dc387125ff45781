/*
 * Gives each player the mark of their career and handles its refinement, stars and skins. The mark
 * is an item in slot 1 of its own container, which holds its level and a record of refined
 * amounts; the owned skins are in a record of the player. Requests check the mark, take the price,
 * change this state and then have the attributes recalculated, which calls GetAttributes to build
 * the packs anew from the state.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The mark that floats beside a player. There is one for each career, which the player gets when the function is unlocked. Refining raises
/// its attributes. When all of them are at their maximum, the mark can be raised to the next star.
/// </summary>
internal sealed class Marks : IFeature
{
    private const int Capacity = 50;
    private const int AttributesPerRefinement = 2;
    private const int UnusedAnswerValue = 0;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player => player.Container(MarkViewID, Capacity));
        features.OnEntering(Give);
        features.OnChanged(ObjPropDefine.PropFunctionState, Give);
        features.AddAttributes(GetAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_BAPTISE_REQ, Refine);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_LVUP_REQ, RaiseStar);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_UNLOCK_SKIN, Unlock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_CHANGE_SKIN, UseSkin);
    }

    /// <summary>The skill of the player's mark; empty without one.</summary>
    public static string SkillOf(Player player) =>
        player.World.Tables.Get<MarkData>().Find(player.Get(ObjPropDefine.PropActiveMarker, ""))?.skillId ?? "";

    /// <summary>
    /// Null until Give has put a mark into the slot, so callers must handle a player without one.
    /// </summary>
    private static Item? MarkOf(Player player) => player.Container(MarkViewID, Capacity)[1];

    private static int LevelOf(Item mark) => mark.Get("Level", 1);

    private static void Give(Player player)
    {
        TableSource tables = player.World.Tables;
        // Give runs at each entry to a scene and each change of the function state. The last
        // condition stops it when the right mark is present; without it, the level and skins would
        // be reset each time. A mark with another id, as after a change of career, is replaced.
        if (!Functions.IsUnlocked(player, "Marker")
            || tables.Get<MarkData>().GetAll().FirstOrDefault(mark => mark.type == player.Career) is not { } markRow
            || (MarkOf(player) is { } current && Bag.IdOf(current) == markRow.id))
            return;
        player.Container(MarkViewID).Put(1, (ObjPropDefine.PropConfig, markRow.id), ("Level", 1), ("IsLook", 0));
        player.Set(ObjPropDefine.PropActiveMarker, markRow.id);
        // Needs at least one appearance in the table for each mark. The first is owned from the
        // start and worn at once.
        TplMarkApperance first = tables.Get<MarkApperanceData>().GetMarkApperanceList(markRow.id)[0];
        player.Record(markAppearance).Clear();
        player.Record(markAppearance).Add(first.ID, first.SkinID);
        player.Set(ObjPropDefine.MarkerSkinID, first.SkinID);
        Attributes.Recalculate(player);
    }

    /// <summary>The attributes of the mark at its star, each with its refinement.</summary>
    private static IEnumerable<(MarkPropGrowTemplate Row, int Refined)> AttributesOf(Player player, Item mark)
    {
        Record refined = mark.Record(MarkConciseRecord);
        // Refinement is found by the attribute's name, not by star, so it carries over to the next
        // star's rows. An attribute that was never refined counts as 0.
        return player.World.Tables.Get<MarkPropGrowData>().GetAll().Where(row => row.markID == Bag.IdOf(mark) && row.level == LevelOf(mark))
            .Select(row => (row, refined.Find(0, row.propName) is >= 0 and var index ? refined.Get<int>(index, 1) : 0));
    }

    private static MarkLevelUp? LevelRowOf(Player player, Item mark) =>
        player.World.Tables.Get<MarkLevelUpData>().Find($"{Bag.IdOf(mark)}_{LevelOf(mark)}");

    private static void Refine(Player player, Request request)
    {
        string id = request.Text();
        if (MarkOf(player) is not { } mark || Bag.IdOf(mark) != id)
        {
            Answer(player, MsgMarker.MSG_MARKER_BAPTISE_ACK, MarkerResult.MARKER_RESULT_MISS_TARGET);
            return;
        }
        (MarkPropGrowTemplate Row, int Refined)[] improvable =
            [.. AttributesOf(player, mark).Where(static attribute => attribute.Refined < attribute.Row.conciseMax)];
        // The limit is also reported when the mark's star has no row in the level table, since the
        // price comes from there.
        if (improvable.Length == 0 || LevelRowOf(player, mark) is not { } step)
        {
            Answer(player, MsgMarker.MSG_MARKER_BAPTISE_ACK, MarkerResult.MARKER_RESULT_BAPTISE_LIMIT);
            return;
        }
        if (Pay(player, step.onceCost, $"{step.batiseItemID}:{step.batisNum}") is var payment and not MarkerResult.MARKER_RESULT_SUCCESS)
        {
            Answer(player, MsgMarker.MSG_MARKER_BAPTISE_ACK, payment);
            return;
        }

        // Of 20 equally likely numbers, 0 triples the gain, 1 to 3 double it and the other 16
        // leave it: 5%, 15% and 80%.
        int factor = Random.Shared.Next(20) switch { 0 => 3, < 4 => 2, _ => 1 };
        // Shuffling and then taking the first two picks different attributes at random. If one is
        // left to improve, it alone is refined.
        Random.Shared.Shuffle(improvable);
        Record refined = mark.Record(MarkConciseRecord);
        List<object> gains = [];
        foreach (var (row, oldAmount) in improvable.Take(AttributesPerRefinement))
        {
            // The upper bound of Next is exclusive, hence the + 1. With 90 refined, a maximum of
            // 100, a gain of 5 and a factor of 3, the result is 100, not 105.
            int gain = Random.Shared.Next(row.min, row.max + 1), newAmount = Math.Min(row.conciseMax, oldAmount + (gain * factor));
            // The answer carries the gain before the factor and the maximum are applied; the
            // factor is sent separately, followed by the number of name and gain pairs.
            gains.AddRange([row.propName, gain]);
            refined.Put(row.propName, newAmount);
        }
        Attributes.Recalculate(player);
        Answer(player, MsgMarker.MSG_MARKER_BAPTISE_ACK, MarkerResult.MARKER_RESULT_SUCCESS, [factor, gains.Count / 2, .. gains]);
    }

    /// <summary>Raises the mark to the next star. The refinement is kept.</summary>
    private static void RaiseStar(Player player, Request request) =>
        Answer(player, MsgMarker.MSG_MARKER_LVUP_ACK, TryRaise(player, request.Text()));

    private static MarkerResult TryRaise(Player player, string id)
    {
        if (MarkOf(player) is not { } mark || Bag.IdOf(mark) != id)
            return MarkerResult.MARKER_RESULT_MISS_TARGET;
        // Without a row for the next star, the mark is at its last one. This is checked before the
        // refinement, so a finished mark reports the maximum.
        if (player.World.Tables.Get<MarkLevelUpData>().Find($"{id}_{LevelOf(mark) + 1}") is null
            || LevelRowOf(player, mark) is not { } step)
            return MarkerResult.MARKER_RESULT_REACH_MAX;
        // One attribute below its maximum is enough to refuse.
        if (AttributesOf(player, mark).Any(static attribute => attribute.Refined < attribute.Row.conciseMax))
            return MarkerResult.MARKER_RESULT_LEVEL_LIMIT;
        if (Pay(player, step.lvUpCoin, $"{step.lvUpId}:{step.lvUpNum}") is var payment and not MarkerResult.MARKER_RESULT_SUCCESS)
            return payment;
        mark.Set("Level", LevelOf(mark) + 1);
        Attributes.Recalculate(player);
        return MarkerResult.MARKER_RESULT_SUCCESS;
    }

    private static void Unlock(Player player, Request request)
    {
        (string id, string skin) = (request.Text(), request.Text());
        Record owned = player.Record(markAppearance);
        // Pay is the last condition because it takes the items: a skin that is already owned,
        // needs a higher star or lacks its required skin must fail before that. A refusal sends no
        // answer.
        if (MarkOf(player) is not { } mark || Bag.IdOf(mark) != id || player.World.Tables.Get<MarkApperanceData>().Find(skin) is not { } row
            || row.MarkID != id
            || owned.Find(1, skin) >= 0 || LevelOf(mark) < row.NeedMarkLv
            || (row.NeedSkinID.Length > 0 && owned.Find(1, row.NeedSkinID) < 0)
            || Price.Pay(player, Currency.Copper, 0, row.ItemCost) != Payment.Done)
            return;
        owned.Add(row.ID, skin);
        Attributes.Recalculate(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_UNLOCK_SKIN);
    }

    private static void UseSkin(Player player, Request request)
    {
        // Reads past the first text, so that the next call gets the skin.
        request.Text();
        string skin = request.Text();
        if (player.Record(markAppearance).Find(1, skin) >= 0)
            player.Set(ObjPropDefine.MarkerSkinID, skin);
    }

    private static MarkerResult Pay(Player player, int copper, string items) => Price.Pay(player, Currency.Copper, copper, items) switch
    {
        Payment.Done => MarkerResult.MARKER_RESULT_SUCCESS,
        Payment.TooLittleMoney => MarkerResult.MARKER_RESULT_LACK_GOLD,
        _ => MarkerResult.MARKER_RESULT_LACK_MATERIAL,
    };

    private static void Answer(Player player, MsgMarker message, MarkerResult result, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MARKER, [message, UnusedAnswerValue, result, .. values]);

    /// <summary>The attributes from the mark, its stars and its skins.</summary>
    private static IEnumerable<PropPackNew> GetAttributes(Player player)
    {
        if (MarkOf(player) is not { } mark)
            yield break;
        TableSource tables = player.World.Tables;
        var markPack = new PropPackNew();
        // Base value of the current star plus refinement: a value of 100 with 30 refined gives
        // 130.
        foreach (var (row, refined) in AttributesOf(player, mark))
            markPack.SetAmount(row.propName, row.value + refined);
        yield return markPack;

        // Bonuses add up over the stars: a mark at star 3 yields those of 1, 2 and 3. Stars
        // without a bonus row are skipped.
        for (int star = 1; star <= LevelOf(mark); star++)
        {
            if (tables.Get<MarkLevelUpData>().Find($"{Bag.IdOf(mark)}_{star}") is { } step
                && tables.Get<MarkLevelExtraData>().Find(step.extraPackage) is { } bonus)
                yield return bonus;
        }
        Record skins = player.Record(markAppearance);
        // Owned skins count whether worn or not, which is why Unlock recalculates the attributes
        // and UseSkin doesn't.
        for (int row = 0; row < skins.Count; row++)
        {
            if (tables.Get<MarkApperanceData>().Find(skins.Get<string>(row, 1)) is { } skin
                && tables.Get<FashionBasePackData>().Find(skin.PropPackage) is { } pack)
                yield return pack;
        }
    }
}
