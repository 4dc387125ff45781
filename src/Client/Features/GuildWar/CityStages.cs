/*
 * Opens the city war panels on made-up data, without a real server. A stage first calls
 * SampleCities.Enter, which signs in a sample guild master, moves the clock to a chosen weekday
 * and registers replies to the city requests. Only then does it open its panel or push a history
 * message, so that the role, the time and the replies are already in place. The replies draw on
 * one shared table of cities, which keeps the lists and the summaries consistent.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Sample data for six cities on a day of the week. The player is the master of a guild.</summary>
internal static class SampleCities
{
    /// <summary>
    /// Ids ending in 0 get level 3 in the auction summaries, and their occupation auctions are
    /// closed. A city without a bidder has the price 0.
    /// </summary>
    private static readonly (int City, string Owner, string Bidder, long Price)[] s_cities =
    [
        (10, "Black Pine Hall", "", 0), (11, "Nine Lanterns", "River Hawks", 1_800), (12, "", "Nine Lanterns", 2_100),
        (20, "River Guard", "", 0), (21, "Cloud Ferry", "Nine Lanterns", 800), (22, "", "", 0),
    ];

    public static void Enter(DayOfWeek day)
    {
        CRoleObject role = SampleGuild.Enter();
        SampleServer.Set(role, ObjPropDefine.PropNation, 1);
        // Picks 15:00 on the next such weekday, today included: on a Friday, Tuesday gives (2 - 5
        // + 7) % 7 = 4 days ahead. Adding 7 keeps the remainder from going negative.
        DateTime now = DateTime.Today.AddDays(((int)day - (int)DateTime.Today.DayOfWeek + 7) % 7).AddHours(15);
        UtilTools.CorrectLocalTime(new DateTimeOffset(now).ToUnixTimeSeconds(), 0);
        // Steps back to the Monday of that week. Sunday counts as 0 in DayOfWeek, so (0 + 6) % 7
        // takes it back 6 days rather than forward to the next Monday.
        DateTime monday = now.Date.AddDays(-(((int)now.DayOfWeek + 6) % 7));
        // Sends that Monday and Thursday as dates. The stages' Tuesday lies between the two, their
        // Friday after the second.
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY,
            _ => [0, $"{monday:yyyy-M-d}", $"{monday.AddDays(3):yyyy-M-d}"]);
        // The reply is one flat list: a leading 1, then seven values per city, whose order and
        // number have to match what the reader takes.
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_LIST, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST,
            _ =>
                [1, .. s_cities.SelectMany(static city => (object[])[city.City, 0, Wide(city.Bidder), city.Price, Wide(city.Owner),
                    city.City % 10 == 0 ? E_TownStepStatus.E_TownStep_Close : E_TownStepStatus.E_TownStep_Work, 3_600L])]);
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_LIST, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_LIST,
            _ =>
                [1, .. s_cities.SelectMany(
                    static city => (object[])[city.City, 0, Wide(city.Bidder), Wide(city.Owner), E_TownStepStatus.E_TownStep_Work,
                        3_600L])]);
        // Echoes the requested id and looks up its row. The treasure is filled in only if a guild
        // holds the city.
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY,
            S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, static id =>
                [1, id, id % 10 == 0 ? 3 : 1, Wide(Of(id).Owner), 2, Wide("灯"),
                    Of(id).Owner.Length > 0 ? "item_type:1,item_count:3,item_sum:9,item_output:1" : "", 0, Wide(Of(id).Bidder),
                    Of(id).Price, 14_520L, 3, 24_000L, 61_300L]);
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY,
            S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, static id =>
                [1, id, id % 10 == 0 ? 3 : 1, Wide(Of(id).Owner), 1, Wide("河"), 2, 0, 1, 1, 5_200L, 1L,
                    Of(id).Owner.Length > 0 ? "2:1" : "", Wide(Of(id).Bidder), Of(id).Price, 14_520L]);
        Answer(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_SUMMARY, static id =>
            [1, id, 1, Wide(Of(id).Owner), 1, Wide("灯"), 1, 1,
                "item_type:1,item_count:3,item_sum:9,item_output:1", 2, 24_000L, 50L, 160L, 61_300L]);
    }

    public static object Wide(string text) => SampleGuild.Wide(text);

    /// <summary>
    /// Puts the message id in front of the values, as the first thing that the receiver reads.
    /// </summary>
    public static void Say(S2C_Battle_Sub_Msg message, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, [message, .. values]);

    /// <summary>
    /// The id has to be in the table: for an unknown one, Array.Find returns a default tuple whose
    /// strings are null, and reading Owner.Length then throws.
    /// </summary>
    private static (int City, string Owner, string Bidder, long Price) Of(int city) => Array.Find(s_cities, row => row.City == city);

    /// <summary>
    /// Passes on the city id that the request carries, or 0 if it carries none, as replies that
    /// cover all cities ignore it.
    /// </summary>
    private static void Answer(C2S_Battle_Sub_Msg request, S2C_Battle_Sub_Msg reply, Func<int, object[]> values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, request,
            message => Say(reply, values(message.HasMore ? message.Int() : 0)));
}

public sealed class CityMapStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Tuesday);
        GuildPanel.Show(GuildPanel.SubUIType.WarMap);
    }
}

/// <summary>
/// Differs from CityMapStage only in the day, which is what the map has to go by.
/// </summary>
public sealed class RaidMapStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Friday);
        GuildPanel.Show(GuildPanel.SubUIType.WarMap);
    }
}

/// <summary>
/// City 11 has both an owner and a higher-bidding rival, at 1,800, so both names are filled.
/// </summary>
public sealed class AuctionCityOccupyPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Tuesday);
        UIManager.CreatePanel<AuctionCityOccupyPanel>(static window => window.ShowCity(11));
    }
}

public sealed class AuctionPlunderPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Friday);
        UIManager.CreatePanel<AuctionPlunderPanel>(static window => window.ShowCity(21));
    }
}

public sealed class OccupyHistoryPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Tuesday);
        // After the 1 and the city come four values per war. Results 2 and 5 fill one row's Won
        // and the other's Held column, and the tags in the second attacker's name exercise the
        // escaping.
        SampleCities.Say(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, 1, 11,
            "2026-12-22 20:12", SampleCities.Wide("Nine Lanterns"), SampleCities.Wide("Black Pine Hall"), 2, "2026-12-15 20:45",
            SampleCities.Wide("River <b>Hawks</b>"), SampleCities.Wide("Black Pine Hall"), 5);
    }
}

public sealed class PlunderHistoryPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleCities.Enter(DayOfWeek.Friday);
        // Raids take six values, as money and treasure follow the result. The first row has 3,665
        // money to show, the second has none.
        SampleCities.Say(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, 1, 21,
            "2026-12-24 20:37", SampleCities.Wide("Nine Lanterns"), SampleCities.Wide("Cloud Ferry"), 1, 3_665L, "item_type:1,item_count:1",
            "2026-12-18 20:45", SampleCities.Wide("River Hawks"), SampleCities.Wide("Cloud Ferry"), 4, 0L, "");
    }
}
