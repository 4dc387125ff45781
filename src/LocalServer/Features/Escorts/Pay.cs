using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine.S2C_Escort_Sub_Msg;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>Gives the awards for escorts and robberies.</summary>
internal static class Pay
{
    public const float RobbedShare = 0.5f;

    /// <summary>The item with which the escort house pays, besides money.</summary>
    public const string CoinItem = "Item2080002";
    private const string LetterTitle = "letter_escort";
    private const string LostLetterTitle = "letter_escort_lost";

    private static readonly int[] s_coinsByColor = [2, 4, 6, 9, 14];

    /// <summary>The award of a team cart that the player hasn't taken yet.</summary>
    private sealed class Due
    {
        public int Row { get; set; }
        public float Rate { get; set; }
        public bool IsHelper { get; set; }
    }

    /// <summary>Helpers get an award only if the cart has arrived.</summary>
    public static void PayParty(Trip trip, EscortStates outcome, float rate, IReadOnlyCollection<Player> helpers)
    {
        Player owner = trip.Owner;

        // A lost cart counts, too, since it still brings an award.
        if (trip.Day == owner.World.Today)
            owner.Notes<Contracts>().Done++;
        if (outcome == EscortStates.ESCORT_STATE_SUCCESS)
        {
            rate *= Nations.Officials.RateOf(owner, Nations.Right.OpenEscorts);
            DailyProgress.CountActivity(owner, ActivityKind.DAILY_ACTIVITY_TYPE_ESCORT);
        }
        if (trip.IsForTeam && outcome == EscortStates.ESCORT_STATE_SUCCESS)
        {
            foreach (Player player in helpers.Prepend(owner).Where(static role => role.Traveller is null))
                OfferAward(player, trip.Row, rate, helpers.Count + 1, isHelper: player != owner);
            return;
        }
        (string award, float share, int coins) = outcome switch
        {
            EscortStates.ESCORT_STATE_SUCCESS => (trip.Row.SucceedReward, rate, s_coinsByColor[trip.Row.EscortColor]),
            EscortStates.ESCORT_STATE_ROB => (trip.Row.SucceedReward, RobbedShare, s_coinsByColor[trip.Row.EscortColor] / 2),
            EscortStates.ESCORT_STATE_FREE => ("escort_freed", 1, 1),
            _ => ("escort_lost", 1, 0),
        };
        string title = outcome is EscortStates.ESCORT_STATE_ROB or EscortStates.ESCORT_STATE_LOSE ? LostLetterTitle : LetterTitle;
        GiveAward(owner, award, share, coins, trip.IsDisconnecting, title);
        Contracts contracts = owner.Notes<Contracts>();
        Trip.Send(owner, S2C_ESCORT_SUB_MSG_SHOW_REWARD, outcome, share, award, coins, contracts.Left, Contracts.MaxPerDay);
        foreach (Player helper in helpers.Where(static role => role.Traveller is null))
            Trip.Send(helper, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 0, helper.Notes<Contracts>().HelpsLeft, 0, 0f, "");
    }

    /// <summary>Pays the pending award, once.</summary>
    public static void PayPending(Player player, bool byLetter)
    {
        Due due = player.Notes<Due>();
        if (player.World.Tables.Get<EscortData>().Find(due.Row) is not { } row)
            return;
        due.Row = 0;
        player.Set(ObjPropDefine.UnSubmitEscort, 0);
        string award = due.IsHelper ? row.HelpReward : row.SucceedReward;
        int coins = due.IsHelper ? 0 : s_coinsByColor[row.EscortColor];
        GiveAward(player, award, due.Rate, coins, byLetter);
        Contracts contracts = player.Notes<Contracts>();
        if (byLetter)
            return;
        if (due.IsHelper)
            Trip.Send(player, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 1, contracts.HelpsLeft, 0, due.Rate, award);
        else
            Trip.Send(player, S2C_ESCORT_SUB_MSG_SHOW_REWARD, EscortStates.ESCORT_STATE_SUCCESS, due.Rate,
                award, coins, contracts.Left, Contracts.MaxPerDay);
    }

    /// <summary>Gives a share of an award. Experience is given at once, even if the rest comes by letter.</summary>
    public static void GiveAward(Player player, string award, float share, int coins, bool byLetter = false, string title = LetterTitle)
    {
        if (player.World.Tables.Get<EscortRewardData>().Find(award) is not { } row)
            return;
        string items = string.Join(',', TemplateUtilTools.FormatKeyNumber($"{row.Capitals},{row.Items}", [','], [':'])
            .Select(item => $"{item.Key}:{(int)((item.Value * share) + 0.5f)}")
            .Append($"{CoinItem}:{coins}")
            .Where(static item => !item.EndsWith(":0", StringComparison.Ordinal)));
        if (byLetter)
            Social.Letters.Send(player, title, awards: items);
        else if (items.Length > 0)
            Awards.Give(player, items, title);
        if (int.TryParse(row.Exp, CultureInfo.InvariantCulture, out int experience))
            Experience.Gain(player, (long)((experience * share) + 0.5f));
    }

    private static void OfferAward(Player player, Escort row, float rate, int members, bool isHelper)
    {
        // Above the daily limit, helpers get only the small award of a lost cart.
        if (isHelper && ++player.Notes<Contracts>().Helped > Contracts.MaxHelpsPerDay)
        {
            Trip.Send(player, S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT, 1, 0, 0, 1f, "escort_lost");
            GiveAward(player, "escort_lost", 1, 0);
            return;
        }
        // A pending award of an earlier cart is sent by letter.
        PayPending(player, byLetter: true);
        Due due = player.Notes<Due>();
        (due.Row, due.Rate, due.IsHelper) = (row.ID, rate, isHelper);
        player.Set(ObjPropDefine.UnSubmitEscort, row.ID);
        Trip.Send(player, S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT, row.ID, members, rate - 1);
    }
}

/// <summary>How many escorts a role has done today.</summary>
internal sealed class Contracts
{
    public const int MaxPerDay = 3, MaxHelpsPerDay = 3;

    public int Done { get; set; }
    public int Helped { get; set; }

    /// <summary>What the player has paid for the current cart.</summary>
    public string Paid { get; set; } = "";

    internal int Left => Math.Max(0, MaxPerDay - Done);

    internal int HelpsLeft => Math.Max(0, MaxHelpsPerDay - Helped);
}
