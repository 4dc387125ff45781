using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// An award for each day of the month on which a player signs. Days that he has missed can be bought afterwards, and who has
/// signed often gets company.
/// </summary>
internal sealed class SignIns : IFeature
{
    private const int MonthSignDot = 5;
    private const int MonthsOfYear = 12;

    private sealed class Month
    {
        /// <summary>Months since year 0.</summary>
        public int Number { get; set; }
        public int Signed { get; set; }

        /// <summary>The day on which he has signed last; bought ones don't count.</summary>
        public int Last { get; set; }
        public bool HasCompany { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CTSSignInMsg about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, about, answer);
        On(CTSSignInMsg.CTS_SIGN_IN_GET_FILL_SIGNIN_TIMES,
            static (player, _) => Tell(player, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES, Missed(player)));
        On(CTSSignInMsg.CTS_SIGN_IN_REQUEST_VRESION_INFO, static (player, _) =>
            Tell(player, STCSignInMsg.STC_SIGN_IN_REPLY_VERSION_INFO, Of(player).Signed, MaySign(player) ? Of(player).Signed + 1 : 0));
        On(CTSSignInMsg.CTS_SIGN_IN_REGISTER, static (player, request) => Sign(player, isMissed: request.Int() == 1));
        On(CTSSignInMsg.CTS_SIGN_IN_GET_CUMULATIVE_AWARD, static (player, _) => GiveCompany(player));
        features.OnReady(TellDot);
        features.OnNewDay(TellDot);
    }

    private static void Tell(Player player, STCSignInMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, [about, .. values]);

    private static void TellDot(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, MonthSignDot, MaySign(player));

    private static Month Of(Player player)
    {
        Month month = player.Notes<Month>();
        int now = (player.World.Now.Year * 12) + player.World.Now.Month;
        if (month.Number != now)
        {
            // Who has signed often enough gets his company, whether he has asked for it or not.
            if (!month.HasCompany && month.Signed >= DaysForCompany(player)
                && CompanyOf(player, ((month.Number - 1) % MonthsOfYear) + 1) is { } token)
                Letters.Send(player, "letter_month", awards: $"{token}:1");
            (month.Number, month.Signed, month.Last, month.HasCompany) = (now, 0, 0, false);
            player.Set(ObjPropDefine.PropFillCheckTimes, 0);
        }
        return month;
    }

    private static bool MaySign(Player player) => Of(player).Last != player.World.Now.Day;

    /// <summary>How many days he can still buy.</summary>
    private static int Missed(Player player)
    {
        int most = player.World.Tables.Get<VipRightData>().GetVipMaxTimes("fill_check_num", player.Get(ObjPropDefine.PropVipLevel, 0));
        int missed = player.World.Now.Day - Of(player).Signed - (MaySign(player) ? 1 : 0);
        return Math.Max(0, Math.Min(missed, most - player.Get(ObjPropDefine.PropFillCheckTimes, 0)));
    }

    private static void Sign(Player player, bool isMissed)
    {
        Month month = Of(player);
        if (isMissed ? MaySign(player) || Missed(player) == 0 : !MaySign(player))
            return;
        DateTimeOffset now = player.World.Now;
        string award =
            player.World.Tables.Get<SignInData>().GetCurMonthSignData(now.Year, now.Month)?.ElementAtOrDefault(month.Signed) is { } day
                ? AwardOf(player, day)
                : "";
        int bought = player.Get(ObjPropDefine.PropFillCheckTimes, 0);
        if (!Bag.CanGive(player, award)
            || (isMissed && !Purse.Change(player, Currency.TradeSilver, -(long)player.World.Constant("SignCost") * (bought + 1))))
            return;
        if (isMissed)
            player.Set(ObjPropDefine.PropFillCheckTimes, bought + 1);
        else
            month.Last = now.Day;
        month.Signed++;
        Bag.Give(player, award);
        Tell(player, STCSignInMsg.STC_SIGN_IN_SUCCESS, 0, month.Signed);
        Tell(player, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES, Missed(player));
        TellDot(player);
    }

    /// <summary>Twice as much from a VIP level on that the day names.</summary>
    private static string AwardOf(Player player, TplSignUp day)
        => Awards.Times(day.itemList, day.VipMultiLevel != 0 && player.Get(ObjPropDefine.PropVipLevel, 0) >= day.VipMultiLevel ? 2 : 1);

    private static int DaysForCompany(Player player) => player.World.Constant("SignGetPetDays");

    /// <summary>The token that a month of the year brings, or nothing.</summary>
    private static string? CompanyOf(Player player, int month) =>
        player.World.Tables.Get<GameConfigData>().GetTemplate("SignGetPet")?.Value.Split(',')
            .Select(static pair => pair.Split(':')).FirstOrDefault(pair => pair[0] == $"{month}")?[1];

    private static void GiveCompany(Player player)
    {
        Month month = Of(player);
        int needed = DaysForCompany(player);
        string? token = CompanyOf(player, player.World.Now.Month);
        if (month.HasCompany)
            Notices.Tell(player, "sign_company_taken");
        else if (month.Signed < needed)
            Notices.Tell(player, "sign_company_early", needed - month.Signed);
        else if (token is not null && Bag.CanGive(player, $"{token}:1"))
        {
            month.HasCompany = true;
            Bag.Give(player, $"{token}:1");
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, 0, 2, token, 1);
        }
    }
}
