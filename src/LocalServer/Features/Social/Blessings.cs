/*
 * Passes congratulations through two pending lists. CheckMilestone puts a new milestone into the
 * ToSend list of the achiever's friends; when a friend sends it, Send pays the friend and puts a
 * row into the achiever's ToTake list, from which Take pays the achiever. Both requests run
 * through HandleRows, which removes a row only after its handler succeeded, and both awards
 * through TryTakeAward, which keeps the daily counters. Travellers take part as senders, and the
 * "celebrate" event offers their own level milestones to a friend.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Blessings: friends congratulate each other on milestones of level and power. Both get awards, up to a daily limit.</summary>
internal sealed class Blessings : IFeature
{
    private const short LevelKind = 0;
    private const short PowerKind = 1;
    /// <summary>
    /// Sent in place of a row's index to handle the whole list.
    /// </summary>
    private const int AllRows = -1;
    private const int MaxPending = 30;
    private const int MaxTravellersPerMilestone = 3;

    // Columns of a blessing.
    private const int NameColumn = 0;
    /// <summary>
    /// The column numbers follow the order of the values in Add: name, career, sex, kind, value.
    /// Change them together.
    /// </summary>
    private const int KindColumn = 3;
    private const int ValueColumn = 4;

    private static readonly TimeSpan s_maxTravellerDelay = TimeSpan.FromMinutes(1);

    /// <summary>The player's highest milestones so far.</summary>
    private sealed class Milestones
    {
        /// <summary>
        /// These only rise, so power that drops and comes back doesn't announce the same milestone
        /// twice.
        /// </summary>
        public int Level { get; set; }

        public int Power { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.SendBlessingTimes, 0);
            player.Set(ObjPropDefine.GetBlessingTimes, 0);
        }, includesTravellers: true);
        features.OnChanged(ObjPropDefine.PropLevel, static player => CheckMilestone(player, LevelKind, player.Level));
        features.OnChanged(ObjPropDefine.PropBattleAbility, static player => CheckMilestone(player, PowerKind, player.Power));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING,
            static (player, request) => HandleRows(ToSend(player), request.Int(), row => Send(player, row)));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_GET_BLESSING,
            static (player, request) => HandleRows(ToTake(player), request.Int(), row => Take(player, row)));
        // CheckMilestone ignores travellers as achievers, so their milestones reach a player only
        // here. Add drops the offer if the same one is still pending.
        features.Travellers.Add("celebrate", static (traveller, player) =>
        {
            if (Friends.AreFriends(player, traveller) && HighestMilestone(traveller.World, LevelKind, traveller.Level) is { } row)
                Offer(player, traveller, row);
        });
    }

    private static Record ToSend(Player player) => player.Record(DataViewRecordNameDefine.SendBless);

    private static Record ToTake(Player player) => player.Record(DataViewRecordNameDefine.GetBless);

    /// <summary>
    /// With milestones at 10, 20 and 30, a value of 25 finds 20, and a value of 5 finds null.
    /// </summary>
    private static BlessingAwardTpl? HighestMilestone(GameWorld world, short kind, int value)
        => world.Tables.Get<BlessingAwardData>().GetAll()
            .Where(row => row.BlessingType == kind && row.ConditionValue <= value)
            .MaxBy(static row => row.ConditionValue);

    /// <summary>Lets the player's friends congratulate on a new milestone. Some travellers among them do so within a minute.</summary>
    private static void CheckMilestone(Player player, short kind, int value)
    {
        // Only the highest milestone counts: a player who jumps past several at once is
        // congratulated on the last of them, and the skipped ones aren't made up for later.
        Milestones reached = player.Notes<Milestones>();
        if (player.Traveller is not null || HighestMilestone(player.World, kind, value) is not { } row
            || row.ConditionValue <= (kind == LevelKind ? reached.Level : reached.Power))
            return;
        if (kind == LevelKind)
            reached.Level = (int)row.ConditionValue;
        else
            reached.Power = (int)row.ConditionValue;
        // Copied, since the list is walked twice. The offers must be in place before the
        // travellers answer, because their request handles what is pending by then.
        Player[] friends = [.. Friends.Of(player)];
        foreach (Player friend in friends)
            Offer(friend, player, row);
        foreach (Player friend in friends.Where(static friend => friend.Traveller is not null).Shuffle().Take(MaxTravellersPerMilestone))
            player.World.After(s_maxTravellerDelay * Random.Shared.NextDouble(),
                () => friend.Request(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, AllRows));
    }

    private static void Offer(Player friend, Player achiever, BlessingAwardTpl row) =>
        Add(ToSend(friend), achiever, row.BlessingType, (int)row.ConditionValue);

    private static void Add(Record pending, Player other, int kind, int value)
    {
        // Equals on boxed values also compares their types, so the kind is passed as an int here
        // although the table has it as a short.
        if (pending.Rows.Any(row => row[NameColumn].Equals(other.Name) && row[KindColumn].Equals(kind) && row[ValueColumn].Equals(value)))
            return;
        if (pending.Count >= MaxPending)
            pending.RemoveAt(0);
        pending.Add(other.Name, other.Career, other.Sex, kind, value);
    }

    /// <summary>Handles one row, or all of them until the daily limit is reached or the bag is full.</summary>
    private static void HandleRows(Record pending, int index, Func<object[], bool> handle)
    {
        // A copy, because rows are removed from the list during the loop. An index past the end,
        // or a negative one other than AllRows, chooses nothing.
        object[][] chosen = index == AllRows ? [.. pending.Rows] : [.. pending.Rows.Skip(index).Take(index < 0 ? 0 : 1)];
        // TakeWhile is lazy: a row is handled, then removed, before the next one is tried. If the
        // limit allows two of three rows, the third stays pending. The row is found again by
        // reference, as earlier removals have shifted the positions.
        foreach (object[] row in chosen.TakeWhile(handle))
            pending.RemoveAt(pending.Rows.TakeWhile(other => other != row).Count());
    }

    private static bool Send(Player player, object[] row)
    {
        // The sender is paid first, and keeps the award even if the achiever can't be found below.
        // True then still lets HandleRows remove the row.
        if (AwardRow(player, row) is not { } award
            || !TryTakeAward(player, ObjPropDefine.SendBlessingTimes, "SendBlessMaxTimes", award.SendAward))
            return false;

        // The friend may have another name by now, or have ended the friendship.
        if (player.World.Role((string)row[NameColumn]) is { } achiever && Friends.AreFriends(player, achiever))
        {
            Add(ToTake(achiever), player, award.BlessingType, (int)award.ConditionValue);
            Gestures.Teach(player, Gestures.Dance);
        }
        return true;
    }

    private static bool Take(Player player, object[] row) =>
        AwardRow(player, row) is { } award && TryTakeAward(player, ObjPropDefine.GetBlessingTimes, "GetBlessMaxTimes", award.GetAward);

    /// <summary>
    /// The kind is unboxed as an int and then narrowed; a boxed int can't be unboxed directly to a
    /// short.
    /// </summary>
    private static BlessingAwardTpl? AwardRow(Player player, object[] row) =>
        player.World.Tables.Get<BlessingAwardData>().GetTpl((short)(int)row[KindColumn], (int)row[ValueColumn]);

    /// <summary>
    /// The counter is the property with today's count, and the limit is the name of a world
    /// constant. The count rises only once the award was given, so a failed attempt doesn't use up
    /// one of the day's blessings.
    /// </summary>
    private static bool TryTakeAward(Player player, string counter, string limit, string award)
    {
        int count = player.Get(counter, 0);
        if (count >= player.World.Constant(limit) || !Awards.TryGive(player, award))
            return false;
        player.Set(counter, count + 1);
        return true;
    }
}
