/*
 * Keeps a Month for each player with the number of sign-ins, the last day and whether the partner
 * was taken. MonthOf starts a new month when it is first called in one, so the other methods must
 * get the Month through it. SignIn handles both today's sign-in and the purchase of a missed day,
 * and its award follows from the number of sign-ins so far. GivePartner hands out the monthly
 * partner on request; if it wasn't claimed, MonthOf sends it later.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The monthly sign-in: an award for each day on which the player signs in. Missed days can be bought afterwards, and enough days in a
/// month bring a partner.
/// </summary>
internal sealed class SignIns : IFeature
{
    private const int SignInRedDot = 5;
    private const int MonthsPerYear = 12;

    private sealed class Month
    {
        /// <summary>Months since year 0.</summary>
        public int Number { get; set; }
        /// <summary>
        /// Counts bought days, too. It is also the index of the next award in the month's list.
        /// </summary>
        public int Signed { get; set; }

        /// <summary>The day of the month of the last sign-in; bought days don't count.</summary>
        public int Last { get; set; }
        public bool HasCompany { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CTSSignInMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, message, handler);
        On(CTSSignInMsg.CTS_SIGN_IN_GET_FILL_SIGNIN_TIMES,
            static (player, _) => Send(player, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES, MissedDays(player)));
        // The second number is the sign-in now open, or 0 if today's is done: after 4 sign-ins the
        // client gets 4 and 5, or 4 and 0.
        On(CTSSignInMsg.CTS_SIGN_IN_REQUEST_VRESION_INFO, static (player, _) =>
            Send(player, STCSignInMsg.STC_SIGN_IN_REPLY_VERSION_INFO, MonthOf(player).Signed,
                CanSignIn(player) ? MonthOf(player).Signed + 1 : 0));
        On(CTSSignInMsg.CTS_SIGN_IN_REGISTER, static (player, request) => SignIn(player, isMissed: request.Int() == 1));
        On(CTSSignInMsg.CTS_SIGN_IN_GET_CUMULATIVE_AWARD, static (player, _) => GivePartner(player));
        features.OnSceneLoaded(SendRedDot);
        features.OnNewDay(SendRedDot);
    }

    private static void Send(Player player, STCSignInMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, [message, .. values]);

    private static void SendRedDot(Player player) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, SignInRedDot, CanSignIn(player));

    private static Month MonthOf(Player player)
    {
        Month month = player.Notes<Month>();
        // Year and month in one number, so the same month of another year differs. December of
        // year 2000 is 24012, and the month is recovered as (24012 - 1) % 12 + 1 = 12; a plain
        // remainder would give 0.
        int currentMonth = (player.World.Now.Year * 12) + player.World.Now.Month;
        if (month.Number != currentMonth)
        {
            // A partner that the player has earned but not claimed is sent by letter.
            if (!month.HasCompany && month.Signed >= DaysForPartner(player)
                && PartnerTokenOf(player, ((month.Number - 1) % MonthsPerYear) + 1) is { } token)
                Letters.Send(player, "letter_month", awards: $"{token}:1");
            (month.Number, month.Signed, month.Last, month.HasCompany) = (currentMonth, 0, 0, false);
            // The limit on bought days and their rising price both start afresh with the month.
            player.Set(ObjPropDefine.PropFillCheckTimes, 0);
        }
        return month;
    }

    /// <summary>
    /// Comparing the day alone is enough, because MonthOf resets Last to 0 in a new month;
    /// otherwise a sign-in on the same day of the previous month would block this one.
    /// </summary>
    private static bool CanSignIn(Player player) => MonthOf(player).Last != player.World.Now.Day;

    /// <summary>How many missed days the player can still buy.</summary>
    private static int MissedDays(Player player)
    {
        int maxBought = player.World.Tables.Get<VipRightData>().GetVipMaxTimes("fill_check_num", player.Get(ObjPropDefine.PropVipLevel, 0));
        // Today isn't missed while it can still be signed. On the 10th with 6 sign-ins and today
        // open, 10 - 6 - 1 = 3 days are missed; after today's sign-in, 10 - 7 - 0 is still 3.
        int missedDays = player.World.Now.Day - MonthOf(player).Signed - (CanSignIn(player) ? 1 : 0);
        // With 3 missed days, a limit of 5 and 3 already bought, 2 remain.
        return Math.Max(0, Math.Min(missedDays, maxBought - player.Get(ObjPropDefine.PropFillCheckTimes, 0)));
    }

    private static void SignIn(Player player, bool isMissed)
    {
        Month month = MonthOf(player);
        // A missed day can only be bought once today's sign-in is done.
        if (isMissed ? CanSignIn(player) || MissedDays(player) == 0 : !CanSignIn(player))
            return;
        DateTimeOffset now = player.World.Now;
        // Awards go by the number of sign-ins, not by the date: after 4 sign-ins, the fifth entry
        // is next, even on the 20th.
        string award =
            player.World.Tables.Get<SignInData>().GetCurMonthSignData(now.Year, now.Month)?.ElementAtOrDefault(month.Signed) is { } day
                ? AwardOf(player, day)
                : "";
        int bought = player.Get(ObjPropDefine.PropFillCheckTimes, 0);
        // Room is checked before payment, so a full bag costs nothing. Each purchase in a month
        // costs more: at a SignCost of 100, the third costs 300.
        if (!Bag.CanGive(player, award)
            || (isMissed && !Purse.Change(player, Currency.TradeSilver, -(long)player.World.Constant("SignCost") * (bought + 1))))
            return;
        if (isMissed)
            player.Set(ObjPropDefine.PropFillCheckTimes, bought + 1);
        else
            month.Last = now.Day;
        // Must come after the award is chosen by this number, and before the messages that report
        // it.
        month.Signed++;
        Bag.Give(player, award);
        Send(player, STCSignInMsg.STC_SIGN_IN_SUCCESS, 0, month.Signed);
        Send(player, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES, MissedDays(player));
        SendRedDot(player);
    }

    /// <summary>The award of a day, doubled from the VIP level that the day names.</summary>
    private static string AwardOf(Player player, TplSignUp day)
        => Awards.Multiply(day.itemList, day.VipMultiLevel != 0 && player.Get(ObjPropDefine.PropVipLevel, 0) >= day.VipMultiLevel ? 2 : 1);

    private static int DaysForPartner(Player player) => player.World.Constant("SignGetPetDays");

    /// <summary>The token for the partner of a month, or null.</summary>
    private static string? PartnerTokenOf(Player player, int month) =>
        player.World.Tables.Get<GameConfigData>().GetTemplate("SignGetPet")?.Value.Split(',')
            .Select(static pair => pair.Split(':')).FirstOrDefault(pair => pair[0] == $"{month}")?[1];

    private static void GivePartner(Player player)
    {
        Month month = MonthOf(player);
        int needed = DaysForPartner(player);
        // The setting lists pairs of month and token, separated by commas. Without a pair for this
        // month the token is null, and a player with enough days gets nothing.
        string? token = PartnerTokenOf(player, player.World.Now.Month);
        if (month.HasCompany)
            Notices.Show(player, "sign_company_taken");
        else if (month.Signed < needed)
            Notices.Show(player, "sign_company_early", needed - month.Signed);
        else if (token is not null && Bag.CanGive(player, $"{token}:1"))
        {
            // Blocks a second claim, and also the letter that MonthOf would send for an unclaimed
            // partner.
            month.HasCompany = true;
            Bag.Give(player, $"{token}:1");
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, 0, 2, token, 1);
        }
    }
}
