using System.Diagnostics;
using System.Linq;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests;

/// <summary>From the program's start into the valley, as players go it.</summary>
public sealed class LaunchTests
{
    private const int Valley = 1001;

    /// <summary>What a scene or a role takes, the next one must find free again.</summary>
    [Fact]
    public void A_guest_makes_a_role_and_goes_through_the_world()
    {
        using var services = new Services();
        using var player = new Player(services.Profile, "guest");
        player.WaitFor<LoginPanel>();
        player.Watch(3);
        player.Photograph("1-login");
        player.Press<LoginPanel>("LoginInBtn");
        player.Photograph("2-accounts");
        player.Press<LoginPanel>("GuideLoginBtn");
        player.WaitFor<CreateRolePanel>();
        player.Watch(3);
        player.Photograph("3-role");
        player.Press<CreateRolePanel>("BtnCreateRole");
        WaitForRole(player);
        player.Watch(3);
        player.Photograph("4-valley");

        player.WaitUntil(() => UtilTools.SynTimer, "the server's time");
        Travel(1002, 1003, Valley);
        Reconnect();
        SendOthersAway();
        var early = new Footprint();
        Travel(1003, 1002, 1003, 1001, 1002, Valley, Valley);
        Reconnect();
        Reconnect();
        SendOthersAway();
        Assert.Equal("", GrownSince(early));

        // Timers that run out soon are no loss.
        string GrownSince(Footprint early)
        {
            string grown = "";
            for (int patience = 20; patience > 0; patience--)
            {
                grown = string.Join("\n", new Footprint().GrownSince(early));
                if (grown.Length == 0)
                    break;
                player.Watch(1);
            }
            return grown;
        }

        void Reconnect()
        {
            services.Game.CloseConnections();
            WaitForRole(player);

            // Who is thrown out again at once is asked whether to go on.
            var ready = Stopwatch.StartNew();
            player.WaitUntil(() => ready.Elapsed.TotalSeconds > 1, "nothing");
        }

        void Travel(params int[] scenes)
        {
            foreach (int scene in scenes)
            {
                services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));
                WaitForRole(player);
            }
        }

        // Who is near, and what he is about to say, differs from moment to moment.
        void SendOthersAway()
        {
            services.Game.Change(world =>
            {
                foreach (Body body in world.Scene(Valley)!.Bodies.Where(body => body is not LocalServer.World.Player).ToArray())
                    world.Scene(Valley)!.Remove(body);
            });
            player.WaitUntil(() => ObjectManager.mObjects.Count == 1, "an empty valley");
            player.Watch(1);
        }
    }

    [Fact]
    public void Whoever_starts_without_a_connection_gets_on_when_it_is_there()
    {
        using var services = new Services();
        services.StopWeb();
        using var player = new Player(services.Profile, "late");
        player.PressLauncher("btnConfirm");
        player.Watch(1);
        player.Photograph("1-no-service");
        services.StartWeb();
        player.PressLauncher("btnConfirm");
        player.WaitFor<LoginPanel>();
    }

    [Fact]
    public void Wherever_the_server_vanishes_the_player_gets_on_when_it_is_back()
    {
        using var services = new Services();
        using var player = new Player(services.Profile, "vanishing");
        player.WaitFor<LoginPanel>();
        services.StopGame();
        player.Press<LoginPanel>("LoginInBtn");
        player.Press<LoginPanel>("GuideLoginBtn");
        player.WaitFor<SystemPrompt>();
        player.Photograph("1-login");
        services.StartGame();
        player.Press<SystemPrompt>("sure");

        player.WaitFor<CreateRolePanel>();
        LoseServer("2-role");
        player.Press<LoginPanel>("LoginInBtn");
        player.Press<CreateRolePanel>("BtnCreateRole");

        WaitForRole(player);
        LoseServer("3-valley");
        player.Press<LoginPanel>("LoginInBtn");
        player.WaitUntil(() => UIManager.GetPanelScript<ChooseRolePanel>() != null || UIManager.GetPanelScript<CreateRolePanel>() != null, "his roles");

        void LoseServer(string picture)
        {
            services.StopGame();
            player.WaitFor<SystemPrompt>();
            player.Photograph(picture);
            services.StartGame();
            player.Press<SystemPrompt>("sure");
        }
    }

    private static void WaitForRole(Player player)
    {
        CRoleObject? last = ObjectManager.mRole;
        player.WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } role && role != last, "his role");
    }
}
