/*
 * Confronts a role's client with messages that are unknown, out of range, split up, or too many at
 * once, and checks that it shows the right thing and logs no error. ChangePlayer sends messages or
 * alters the player's records, and FinishLoading then lets the client catch up; what is read
 * between the two shows what has not been done yet. Small local functions in the tests send one
 * variant and read back what the panel or the role now holds.
 */
using System.Linq;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Framework.Events;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Messages;

/// <summary>An older, newer or faulty server must not stop the game.</summary>
public sealed class UnexpectedMessageTests : RoleFixture
{
    [Fact]
    public void InvalidMessagesChangeNothing()
    {
        // Counts exit events through Count. The listener goes before the assertions, since the
        // event is static and would otherwise keep it after a failure.
        int exits = 0;
        Events<SysEventServerExitScene>.AddListener(Count);
        UIManager.CreatePanel<ShopPanel>();
        UIManager.CreatePanel<ExchangePanel>(static window => window.Exchange(MoneyRecordData.CapitalType.CAPITAL_COPPER, 10, null));
        UIManager.CreatePanel<VIPRightPanel>();
        UIManager.CreatePanel<CampSelectionPanel>();
        FinishLoading();
        // Each value is impossible in its place, such as 99 or a count of -5. The panels above are
        // loaded by now, so a handler that updates them has something to break.
        ChangePlayer(static player =>
        {
            // A return from a fight server for a role that isn't on one, and an unknown sub-message.
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 1);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 7);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_REFRESH_STAT, 99, 1);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC, 99, 5);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO, -5, 0);
            player.Set(ObjPropDefine.PropVipLevel, -1);
        });
        FinishLoading();
        Events<SysEventServerExitScene>.RemoveListener(Count);
        Assert.Empty(Log.Errors);
        Assert.Equal(0, exits);
        Assert.Empty(Role.Get<Arena>().challengeObjs);

        void Count(SysEventServerExitScene exit) => exits++;
    }

    [Fact]
    public void AListInPartsIsShownWhenItIsComplete()
    {
        SendPart(parts: 1, part: 1, "Mei");
        SendPart(parts: 2, part: 1, "Hale");
        // The list of one part is complete at once. Of the next list only the first half is here,
        // so Mei must remain until Rook's part arrives; then the new names replace her.
        Assert.Equal(["Mei"], Names());
        SendPart(parts: 2, part: 2, "Rook");
        Assert.Equal(["Hale", "Rook"], Names());
        Assert.Empty(Log.Errors);

        static string[] Names() => [.. Role.Get<Officials>().applyers.Select(static candidate => candidate.name)];

        void SendPart(int parts, int part, string name)
        {
            ChangePlayer(player => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_apply_info,
                parts, part, 1,
                1, WideStr.Make(name), 3, WideStr.Make(""), 0, 0));
            FinishLoading();
        }
    }

    [Fact]
    public void EachPeriodOfTheElectionHasAnExplanation()
    {
        LoadTexts();
        UIManager.CreatePanel<CampSelectionPanel>();
        FinishLoading();
        Assert.Equal("", Explanation());
        string[] explanations = [.. Enum.GetValues<ENationOfficialState>().Order().Select(period => SendPeriod((int)period))];
        // The expected list is made from the actual one: an empty first text, then the others
        // without repetitions and without texts that lack a blank. Were two periods explained
        // alike, as in "", "a b", "a b", the expectation would shrink to "", "a b" and the test
        // would fail. The same happens if a text is empty or a single word.
        Assert.Equal(["", .. explanations[1..].Distinct().Where(static text => text.Contains(' '))], explanations);
        // The period before had a text, so this also shows that an unknown period clears it and
        // doesn't leave a stale explanation.
        Assert.Equal("", SendPeriod(9));

        static string Explanation() => TextOf(nameof(CampSelectionPanel), "Period");

        // Returns the text that the panel shows once it has dealt with the period.
        string SendPeriod(int period)
        {
            ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE,
                SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_state_info, period));
            FinishLoading();
            return Explanation();
        }
    }

    /// <summary>The server may send many changes at once.</summary>
    [Fact]
    public void TheRowsOfATeamAreBuiltOncePerFrame()
    {
        // Twice as many members are added and the first half is removed again, so 80 additions and
        // 40 removals leave 40 records.
        const int Members = 40;
        MakeRoleReady();
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        UIManager.GetPanelScript<PlayerMainPanel>()!.OnRoleEnter();
        Node rows = NodeOf(nameof(PlayerMainPanel))!.FindChild("TeamMemberContainer")!;
        ChangePlayer(static player =>
        {
            var team = player.Record(DataViewRecordNameDefine.TeamRecordName);
            for (int i = 0; i < Members * 2; i++)
                team.Add($"{i}", $"Stroller {i}", 5, 1, 1, 1, 900, 0L, 0, "", 11, "", 900L, "", 1000L, 0, 0, 0, 1, 0f, 0f, 0, 0);
            for (int i = 0; i < Members; i++)
                team.RemoveAt(0);
        });
        // The records are up to date at once, but no row exists yet. If each change built its rows
        // directly, Shown would not be 0 here.
        Assert.Equal((Members, 0), (Role.Get<Teams>().teamMemberRecordData.GetAllData().Count, Shown()));
        FinishLoading();
        Assert.Equal(Members, Shown());
        Assert.Empty(Log.Errors);

        // Counts active children with a TeamMemberInfo, so hidden rows and other nodes in the
        // container don't matter.
        int Shown() => Enumerable.Range(0, rows.ChildCount).Select(rows.GetChild)
            .Count(static row => row.Active && row.GetComponent<TeamMemberInfo>() != null);
    }

    /// <summary>
    /// One value is too few for entries of these kinds; the result must be an empty line, not an
    /// exception.
    /// </summary>
    [Theory]
    [InlineData(21)]
    [InlineData(23)]
    [InlineData(24)]
    public void IncompleteEntriesOfTheGuildLogAreEmpty(int kind) =>
        Assert.Equal("", GuildLog.ParseLogUnit(new((GuildLogType)kind, 0, "2")));
}
