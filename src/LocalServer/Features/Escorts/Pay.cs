using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine.S2C_Escort_Sub_Msg;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>What a cart brings to whom. For the best one, each of the party says whether he wants it at once or by letter.</summary>
internal static class Pay
{
    public const float Half = 0.5f;

    /// <summary>What the escort house pays with, besides money.</summary>
    public const string Coin = "Item2080002";
    private const string Title = "letter_escort";

    /// <summary>For an owner who wasn't there when it happened.</summary>
    private const string Lost = "letter_escort_lost";

    private static readonly int[] s_coins = [2, 4, 6, 9, 14];

    /// <summary>What somebody has earned with the best cart, and has yet to take.</summary>
    private sealed class Due
    {
        public int Row { get; set; }
        public float Rate { get; set; }
        public bool IsHelper { get; set; }
    }

    /// <summary>The way is over: pays the owner, and those who came along.</summary>
    public static void Settle(Trip trip, EscortStates how, float rate, IReadOnlyCollection<Player> helpers)
    {
        Player owner = trip.Owner;

        // A lost one counts, too: half of the award is still an award.
        if (trip.Day == owner.World.Today)
            owner.Notes<Contracts>().Done++;
        if (how == EscortStates.ESCORT_STATE_SUCCESS)
        {
            rate *= Nations.Officials.RateOf(owner, Nations.Right.OpenEscorts);
            Days.Done(owner, ActivityKind.DAILY_ACTIVITY_TYPE_ESCORT);
        }
        if (trip.IsForTeam && how == EscortStates.ESCORT_STATE_SUCCESS)
        {
            foreach (Player player in helpers.Prepend(owner).Where(static one => one.Traveller is null))
                Offer(player, trip.Row, rate, helpers.Count + 1, isHelper: player != owner);
            return;
        }
        (string reward, float share, int coins) = how switch
        {
            EscortStates.ESCORT_STATE_SUCCESS => (trip.Row.SucceedReward, rate, s_coins[trip.Row.EscortColor]),
            EscortStates.ESCORT_STATE_ROB => (trip.Row.SucceedReward, Half, s_coins[trip.Row.EscortColor] / 2),
            EscortStates.ESCORT_STATE_FREE => ("escort_freed", 1, 1),
            _ => ("escort_lost", 1, 0),
        };
        string title = how is EscortStates.ESCORT_STATE_ROB or EscortStates.ESCORT_STATE_LOSE ? Lost : Title;
        Give(owner, reward, share, coins, trip.IsUnheard, title);
        Contracts contracts = owner.Notes<Contracts>();
        Trip.Tell(owner, S2C_ESCORT_SUB_MSG_SHOW_REWARD, how, share, reward, coins, contracts.Left, Contracts.OfDay);
        foreach (Player helper in helpers.Where(static one => one.Traveller is null))
            Trip.Tell(helper, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 0, helper.Notes<Contracts>().HelpsLeft, 0, 0f, "");
    }

    /// <summary>Pays what waits, once.</summary>
    /// <param name="byLetter">He doesn't want it now.</param>
    public static void PayDue(Player player, bool byLetter)
    {
        Due due = player.Notes<Due>();
        if (player.World.Tables.Get<EscortData>().Find(due.Row) is not { } row)
            return;
        due.Row = 0;
        player.Set(ObjPropDefine.UnSubmitEscort, 0);
        string reward = due.IsHelper ? row.HelpReward : row.SucceedReward;
        int coins = due.IsHelper ? 0 : s_coins[row.EscortColor];
        Give(player, reward, due.Rate, coins, byLetter);
        Contracts contracts = player.Notes<Contracts>();
        if (byLetter)
            return;
        if (due.IsHelper)
            Trip.Tell(player, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 1, contracts.HelpsLeft, 0, due.Rate, reward);
        else
            Trip.Tell(player, S2C_ESCORT_SUB_MSG_SHOW_REWARD, EscortStates.ESCORT_STATE_SUCCESS, due.Rate,
                reward, coins, contracts.Left, Contracts.OfDay);
    }

    /// <summary>Gives a share of a reward; experience comes at once in any case.</summary>
    public static void Give(Player player, string reward, float share, int coins, bool byLetter = false, string title = Title)
    {
        if (player.World.Tables.Get<EscortRewardData>().Find(reward) is not { } row)
            return;
        string things = string.Join(',', TemplateUtilTools.FormatKeyNumber($"{row.Capitals},{row.Items}", [','], [':'])
            .Select(thing => $"{thing.Key}:{(int)((thing.Value * share) + 0.5f)}")
            .Append($"{Coin}:{coins}")
            .Where(static thing => !thing.EndsWith(":0", StringComparison.Ordinal)));
        if (byLetter)
            Social.Letters.Send(player, title, awards: things);
        else if (things.Length > 0)
            Awards.Give(player, things, title);
        if (int.TryParse(row.Exp, CultureInfo.InvariantCulture, out int experience))
            Experience.Gain(player, (long)((experience * share) + 0.5f));
    }

    private static void Offer(Player player, Escort row, float rate, int members, bool isHelper)
    {
        // Who has helped often enough today does it for friendship.
        if (isHelper && ++player.Notes<Contracts>().Helped > Contracts.HelpsOfDay)
        {
            Trip.Tell(player, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 1, 0, 0, 1f, "escort_lost");
            Give(player, "escort_lost", 1, 0);
            return;
        }
        // What he hasn't taken of the cart before comes by letter.
        PayDue(player, byLetter: true);
        Due due = player.Notes<Due>();
        (due.Row, due.Rate, due.IsHelper) = (row.ID, rate, isHelper);
        player.Set(ObjPropDefine.UnSubmitEscort, row.ID);
        Trip.Tell(player, S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT, row.ID, members, rate - 1);
    }
}

/// <summary>How often a role has done it today.</summary>
internal sealed class Contracts
{
    public const int OfDay = 3, HelpsOfDay = 3;

    public int Done { get; set; }
    public int Helped { get; set; }

    /// <summary>What he has given for the cart that is on its way.</summary>
    public string Paid { get; set; } = "";

    internal int Left => Math.Max(0, OfDay - Done);

    internal int HelpsLeft => Math.Max(0, HelpsOfDay - Helped);
}
