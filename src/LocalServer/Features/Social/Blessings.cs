using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Friends congratulate each other on a round level or power. Both sides have something of it, a few times a day.</summary>
internal sealed class Blessings : IFeature
{
    private const short Level = 0;
    private const short Power = 1;
    private const int All = -1;
    private const int MostWaiting = 30;
    private const int WellWishers = 3;

    // Columns of a blessing.
    private const int NameColumn = 0;
    private const int KindColumn = 3;
    private const int ValueColumn = 4;

    private static readonly TimeSpan s_minute = TimeSpan.FromMinutes(1);

    /// <summary>What somebody has been congratulated on, by kind.</summary>
    private sealed class Milestones
    {
        public int Level { get; set; }

        public int Power { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.SendBlessingTimes, 0);
            player.Set(ObjPropDefine.GetBlessingTimes, 0);
        }, isForAll: true);
        features.OnChange(ObjPropDefine.PropLevel, static player => Pass(player, Level, player.Level));
        features.OnChange(ObjPropDefine.PropBattleAbility, static player => Pass(player, Power, player.Power));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING,
            static (player, request) => Each(ToSend(player), request.Int(), row => Send(player, row)));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_GET_BLESSING,
            static (player, request) => Each(ToTake(player), request.Int(), row => Take(player, row)));
        features.Habits.Add("celebrate", static (traveller, player) =>
        {
            if (Friends.AreFriends(player, traveller) && Reached(traveller.World, Level, traveller.Level) is { } row)
                Offer(player, traveller, row);
        });
    }

    private static Record ToSend(Player player) => player.Record(DataViewRecordNameDefine.SendBless);

    private static Record ToTake(Player player) => player.Record(DataViewRecordNameDefine.GetBless);

    private static BlessingAwardTpl? Reached(GameWorld world, short kind, int value)
        => world.Tables.Get<BlessingAwardData>().GetAll()
            .Where(row => row.BlessingType == kind && row.ConditionValue <= value)
            .MaxBy(static row => row.ConditionValue);

    /// <summary>His friends can congratulate him, and some travellers among them do.</summary>
    private static void Pass(Player player, short kind, int value)
    {
        Milestones passed = player.Notes<Milestones>();
        if (player.Traveller is not null || Reached(player.World, kind, value) is not { } row
            || row.ConditionValue <= (kind == Level ? passed.Level : passed.Power))
            return;
        if (kind == Level)
            passed.Level = (int)row.ConditionValue;
        else
            passed.Power = (int)row.ConditionValue;
        Player[] friends = [.. Friends.Of(player)];
        foreach (Player friend in friends)
            Offer(friend, player, row);
        foreach (Player friend in friends.Where(static one => one.Traveller is not null).Shuffle().Take(WellWishers))
            player.World.After(s_minute * Random.Shared.NextDouble(),
                () => friend.Ask(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, All));
    }

    private static void Offer(Player friend, Player happy, BlessingAwardTpl row) =>
        Add(ToSend(friend), happy, row.BlessingType, (int)row.ConditionValue);

    private static void Add(Record waiting, Player other, int kind, int value)
    {
        if (waiting.Rows.Any(row => row[NameColumn].Equals(other.Name) && row[KindColumn].Equals(kind) && row[ValueColumn].Equals(value)))
            return;
        if (waiting.Count >= MostWaiting)
            waiting.RemoveAt(0);
        waiting.Add(other.Name, other.Job, other.Sex, kind, value);
    }

    /// <summary>One by its place, or all, as far as the day and the bag allow.</summary>
    private static void Each(Record waiting, int place, Func<object[], bool> act)
    {
        object[][] chosen = place == All ? [.. waiting.Rows] : [.. waiting.Rows.Skip(place).Take(place < 0 ? 0 : 1)];
        foreach (object[] row in chosen.TakeWhile(act))
            waiting.RemoveAt(waiting.Rows.TakeWhile(one => one != row).Count());
    }

    private static bool Send(Player player, object[] row)
    {
        if (Award(player, row) is not { } award || !Count(player, ObjPropDefine.SendBlessingTimes, "SendBlessMaxTimes", award.SendAward))
            return false;

        // Who has another name by now, or is a friend no more, gets nothing.
        if (player.World.Role((string)row[NameColumn]) is { } happy && Friends.AreFriends(player, happy))
        {
            Add(ToTake(happy), player, award.BlessingType, (int)award.ConditionValue);
            Gestures.Teach(player, Gestures.Dance);
        }
        return true;
    }

    private static bool Take(Player player, object[] row) =>
        Award(player, row) is { } award && Count(player, ObjPropDefine.GetBlessingTimes, "GetBlessMaxTimes", award.GetAward);

    private static BlessingAwardTpl? Award(Player player, object[] row) =>
        player.World.Tables.Get<BlessingAwardData>().GetTpl((short)(int)row[KindColumn], (int)row[ValueColumn]);

    private static bool Count(Player player, string times, string most, string award)
    {
        int done = player.Get(times, 0);
        if (done >= player.World.Constant(most) || !Awards.TryGive(player, award))
            return false;
        player.Set(times, done + 1);
        return true;
    }
}
