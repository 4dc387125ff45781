/*
 * Runs the nation windows against the local server. ChangePlayer prepares the player's state on
 * the server's side, the window is then created and loaded, and clicks and keys go through it as a
 * user's would. Results are read from the window's nodes or, with ReadPlayer, from the server's
 * player.
 */
using System.Linq;
using Orrin.Client.Features.Nations;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Nations;

public sealed class NationWindowTests : RoleFixture
{
    /// <summary>
    /// Twenty counts against someone of nation 2 complete the quest. Both clicks come before the
    /// wait for the server, so the second is made before the window is sure to know of the first
    /// reward. A balance of 300 shows one payment.
    /// </summary>
    [Fact]
    public void TheWeeklyQuestIsOnlyRewardedOnce()
    {
        ChangePlayer(Join);
        UIManager.CreatePanel<CampPanel>();
        FinishLoading();
        ChangePlayer(static player =>
        {
            Player enemy = player.World.Roles.First(static role => role.Nation == 2);
            for (int i = 0; i < 20; i++)
                WeekQuests.Count(player, enemy);
        });
        FinishLoading();
        Click(nameof(CampPanel), "CompleteBtn");
        Click(nameof(CampPanel), "CompleteBtn");
        WaitForServer();
        FinishLoading();
        Assert.Equal(300, ReadPlayer(static player => Purse.BalanceOf(player, Currency.Camp)));
        Assert.False(NodeOf(nameof(CampPanel))!.FindChild("WeekOpen")!.Active);
    }

    /// <summary>
    /// Nothing has asked the server for the officials before this window opens, so it must do so
    /// itself. The answer takes a while, hence the wait. The player joins first, because Nation.Of
    /// needs a nation to find.
    /// </summary>
    [Fact]
    public void TheAuthorityWindowLoadsTheOfficialsItself()
    {
        ChangePlayer(player =>
        {
            Join(player);
            Nation nation = Nation.Of(player);
            nation.Appoint(player.World, Nation.King, player);
            nation.Appoint(player.World, 1, nation.People(player.World).First(static role => role.Traveller is not null));
        });
        UIManager.CreatePanel<CampAuthorityPanel>();
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(CampAuthorityPanel))!.FindChild("Office1")!.Active);
    }

    [Fact]
    public void EnterInTheNameFieldStartsTheSearch()
    {
        ChangePlayer(Join);
        UIManager.CreatePanel<CampAppointmentPanel>(
            static window => window.Appoint(MessageDefine.ENationOfficialType.NATION_OFFICIAL_ZhFW));
        FinishLoading();
        // The list must have filled before the search. Otherwise the sign for no results might
        // already be showing, and the last check would pass without any search.
        WaitUntil(static () => !HasNoResults());
        NodeOf(nameof(CampAppointmentPanel))!.FindChild("SearchInput")!.GetComponent<InputField>()!.Text = "Nobody's name";
        // The click puts the focus on the field, so that the key goes to it.
        Click(nameof(CampAppointmentPanel), "SearchInput");
        PressKey(Key.Enter);
        Assert.True(HasNoResults());

        static bool HasNoResults() => NodeOf(nameof(CampAppointmentPanel))!.FindChild("Nobody")!.Active;
    }

    private static void Join(Player player)
    {
        player.Set(ObjPropDefine.PropLevel, 30);
        player.Request(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 1);
    }
}
