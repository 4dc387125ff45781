/*
 * Sends a role's client unknown sub-messages, impossible numbers and incomplete data, then checks
 * that no error is logged and that the role's state is as it was. The tests change the player
 * inside Serve and call Settle before they look at the result. The guild log test needs neither,
 * since it calls the parser directly.
 */
using System.Linq;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Shop;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Events;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Messages;

/// <summary>A server that is older, newer or confused: whatever it says, the player plays on.</summary>
public sealed class OddServerTests : ServedRole
{
    [Fact]
    public void WhatMakesNoSenseChangesNothing()
    {
        // Raised by the local function Count at each exit event. The listener is removed before
        // the assertions, so that a failing one doesn't leave it registered in the static event.
        int exits = 0;
        Events<SysEventServerExitScene>.AddListener(Count);
        // These panels are opened and settled first, so that the messages meet windows in use.
        UIManager.CreatePanel<ShopPanel>();
        UIManager.CreatePanel<ExchangePanel>(static window => window.Exchange(MoneyRecordData.CapitalType.CAPITAL_COPPER, 10, null));
        UIManager.CreatePanel<VIPRightPanel>();
        UIManager.CreatePanel<CampSelectionPanel>();
        Settle();
        Serve(static player =>
        {
            // Home, for somebody who is at home; and something that nobody knows yet.
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 1);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 7);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_REFRESH_STAT, 99, 1);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC, 99, 5);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO, -5, 0);
            player.Set(ObjPropDefine.PropVipLevel, -1);
        });
        Settle();
        Events<SysEventServerExitScene>.RemoveListener(Count);
        Assert.Empty(Log.Errors);
        Assert.Equal(0, exits);
        Assert.Empty(Role.Get<Arena>().challengeObjs);

        void Count(SysEventServerExitScene news) => exits++;
    }

    [Fact]
    public void AListThatComesInPartsIsShownWhenItIsWhole()
    {
        Tell(parts: 1, part: 1, "Mei");
        Tell(parts: 2, part: 1, "Hale");
        // Part 1 of 2 must not show yet, so the name is still that of the last whole list. Part 2
        // then replaces Mei by both new names; it doesn't add to her.
        Assert.Equal(["Mei"], Names());
        Tell(parts: 2, part: 2, "Rook");
        Assert.Equal(["Hale", "Rook"], Names());
        Assert.Empty(Log.Errors);

        static string[] Names() => [.. Role.Get<Officials>().applyers.Select(static one => one.name)];

        void Tell(int parts, int part, string name)
        {
            Serve(player => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_apply_info, parts, part, 1,
                1, WideStr.Make(name), 3, WideStr.Make(""), 0, 0));
            Settle();
        }
    }

    /// <summary>
    /// Each entry has the single value "2", too few for these kinds. The parser must answer with an
    /// empty text and not throw.
    /// </summary>
    [Theory]
    [InlineData(21)]
    [InlineData(23)]
    [InlineData(24)]
    public void AnEntryOfTheGuildsLogThatLacksAPartIsAnEmptyLine(int kind) => Assert.Equal("", GuildLog.ParseLogUnit(new((GuildLogType)kind, 0, "2")));
}
