/*
 * Tracks a role's first seven days in a record with one row per aim, plus a star total and two bit
 * sets for opened chests and bought gifts. Every second, UpdateAims copies counts from
 * Achievements into the rows of online players and marks finished aims as claimable. ClaimAward
 * turns such an aim into items and stars, and OpenChest compares the stars with a chest's
 * threshold. BuyGift works apart from the aims and depends on the role's day and gold. DayOf
 * supplies the day for all these limits.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.SevenDayMsg;
using static Orrin.Data.Protocol.SevenDayMsg.EmSevenGiftResult;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>What an aim of the first week counts, by the aim's type.</summary>
public sealed class AimRule : ITemplate<int>
{
    /// <summary>
    /// Matches the Type of an aim in SevenDayData. An aim whose type has no rule makes no progress.
    /// </summary>
    public int Id { get; set; }

    /// <summary>A measure or count of <see cref="Achievements.CountOf"/>.</summary>
    public string What { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class AimRules : TemplateDict<int, AimRule>;

/// <summary>A role's first week: login days, aims that bring stars, chests that the stars open, and a gift to buy for each day.</summary>
public sealed class SevenDays : IFeature
{
    private const int LastDay = 7;
    /// <summary>
    /// Days run from the moment of creation, not from midnight: 86,399 seconds after it is still
    /// day 1, and 86,400 is day 2.
    /// </summary>
    private const int SecondsPerDay = 24 * 60 * 60;
    /// <summary>
    /// An aim's state starts at 0, not reached, and only moves forward to 1 and then 2.
    /// </summary>
    private const int Claimable = 1, Claimed = 2;
    /// <summary>
    /// Columns 0 and 1 hold the aim's day and type, which together identify the row.
    /// </summary>
    private const int ValueColumn = 2, StateColumn = 3;

    private sealed class Visits
    {
        /// <summary>The last day that was counted.</summary>
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            foreach (TplSevenDay aim in player.World.Tables.Get<SevenDayData>().GetAll())
                player.Record(SevenDayRecord).Add(aim.IndexDay, aim.Type, 0, 0);
        });
        features.OnSceneLoaded(CountLoginDay);
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            foreach (Player player in world.Players.Where(static player => player.IsOnline))
            {
                // Repeated here because midnight can pass while a player stays online; the
                // remembered day keeps it from counting twice.
                CountLoginDay(player);
                UpdateAims(player);
            }
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_OBJ_AWARD,
            static (player, request) => ClaimAward(player, request.Int(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_STAR_AWARD,
            static (player, request) => OpenChest(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, C2SMsgDefine.C2S_SERVEN_DAY_BUY_GIFT_REQ, static (player, request) =>
        {
            int gift = request.Int();
            if (BuyGift(player, gift) is { } result)
                Send(player, S2CMsgDefine.S2C_SERVEN_DAY_BUY_GIFT_RSP, result == EM_SEVEN_GIFT_SUCCEED ? [result, gift] : [result]);
        });
    }

    /// <summary>The day since the role was created, from 1 on.</summary>
    public static long DayOf(Player player)
        => ((long)(player.World.Now.DateTime - DateTime.UnixEpoch).TotalSeconds - player.Get(ObjPropDefine.RoleCreateTime, 0L))
            / SecondsPerDay + 1;

    /// <summary>Updates the progress of the player's aims. It ends with the first week.</summary>
    public static void UpdateAims(Player player)
    {
        // Only progress stops here. An aim that is already claimable can still be claimed later.
        if (DayOf(player) > LastDay)
            return;
        Record aims = player.Record(SevenDayRecord);
        for (int row = 0; row < aims.Count; row++)
        {
            // Rows that are claimable or claimed are left alone, so a count that falls later can't
            // take an aim back.
            if (aims.Get<int>(row, StateColumn) != 0 || AimAt(player, row) is not { } aim
                || player.World.Rules.Get<AimRules>().Find(aim.Type) is not { } rule)
                continue;
            // Capped at the goal: with a condition of 5 and a count of 7, the stored value is 5.
            int value = Math.Min(aim.Condition, Achievements.CountOf(player, rule.What));
            if (value != aims.Get<int>(row, ValueColumn))
                aims.Set(row, ValueColumn, value);
            if (value >= aim.Condition)
                aims.Set(row, StateColumn, Claimable);
        }
    }

    /// <summary>
    /// The table's key joins day and type, as in "3_12". The var pattern always matches and only
    /// gives the record a name, so null comes from a failed lookup.
    /// </summary>
    private static TplSevenDay? AimAt(Player player, int row) => player.Record(SevenDayRecord) is var aims
        ? player.World.Tables.Get<SevenDayData>().Find($"{aims.Get<int>(row, 0)}_{aims.Get<int>(row, 1)}") : null;

    private static void CountLoginDay(Player player)
    {
        Visits visits = player.Notes<Visits>();
        if (visits.Day == player.World.Today)
            return;
        visits.Day = player.World.Today;
        Events.Count(player, MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL);
    }

    private static void Send(Player player, S2CMsgDefine message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SEVEN_DAY_OBJ, [message, .. values]);

    private static void ClaimAward(Player player, int day, int type)
    {
        Record aims = player.Record(SevenDayRecord);
        // The default is -1 because 0 is a valid row.
        int row = Enumerable.Range(0, aims.Count).FirstOrDefault(row => aims.Get<int>(row, 0) == day && aims.Get<int>(row, 1) == type, -1);
        // UpdateAims also advances the aims of later days, so the day is checked here to hold
        // their awards back until then. TryGive stands last because it has an effect, and must run
        // only when all else allows the claim. A refusal sends no answer.
        if (row < 0 || day > DayOf(player) || aims.Get<int>(row, StateColumn) != Claimable || AimAt(player, row) is not { } aim
            || !Awards.TryGive(player, aim.AwardItem))
            return;
        aims.Set(row, StateColumn, Claimed);
        player.Set(ObjPropDefine.SevenDayObjStarNum, player.Get(ObjPropDefine.SevenDayObjStarNum, 0) + aim.AwardStar);
        Send(player, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_OBJ_AWARD, day, type);
    }

    private static void OpenChest(Player player, int id)
    {
        int opened = player.Get(ObjPropDefine.SevenDayObjStarAward, 0);
        // Stars are a threshold and aren't spent, so one total can open several chests. The shift
        // binds tighter than the &, so this tests the chest's own bit: id 3 is bit value 8. Ids
        // must stay within 0 to 31, as the shift wraps beyond that.
        if (player.World.Tables.Get<SevenDayAwardData>().Find(id) is not { } chest
            || chest.Stars > player.Get(ObjPropDefine.SevenDayObjStarNum, 0)
            || (opened & 1 << id) != 0 || !Awards.TryGive(player, chest.ItemList))
            return;
        player.Set(ObjPropDefine.SevenDayObjStarAward, opened | 1 << id);
        Send(player, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_STAR_AWARD, id);
    }

    /// <summary>Null if the bag has no room; the player has seen a notice then.</summary>
    private static EmSevenGiftResult? BuyGift(Player player, int id)
    {
        if (player.World.Tables.Get<SevenDayGiftItemData>().Find(id) is not { } gift)
            return EM_SEVEN_GIFT_NO_INDEX;
        // Gift ids start at 1, so gift 1 has bit value 1 and gift 3 has 4.
        int bought = player.Get(ObjPropDefine.SevenDayGiftAward, 0), bit = 1 << (id - 1);
        long day = DayOf(player);
        if ((bought & bit) != 0)
            return EM_SEVEN_GIFT_PURCHASED;
        // A gift's id is also the first day on which it can be bought.
        if (day < id)
            return EM_SEVEN_GIFT_NO_TIME;
        // With a constant of 10, day 8 is the last day for buying and day 9 is refused.
        if (day >= player.World.Constant("SevenDayActivityCloseDays") - 1)
            return EM_SEVEN_GIFT_OVER_TIME;
        // Room is checked before the gold is taken, so a full bag costs nothing. The handler sends
        // no answer for null.
        if (!Bag.CanGive(player, gift.Items))
            return null;
        if (!Purse.Change(player, Currency.Gold, -gift.Price))
            return EM_SEVEN_GIFT_NO_GOLD;
        player.Set(ObjPropDefine.SevenDayGiftAward, bought | bit);
        Bag.Give(player, gift.Items);
        return EM_SEVEN_GIFT_SUCCEED;
    }
}
