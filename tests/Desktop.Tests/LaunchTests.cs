using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Ui;

namespace Orrin.Desktop.Tests;

/// <summary>From the program's start into the valley, as players go it.</summary>
public sealed class LaunchTests
{
    [Fact]
    public void A_guest_makes_a_role_and_stands_in_the_valley()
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
