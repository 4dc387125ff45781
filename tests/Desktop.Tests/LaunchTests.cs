using System.IO;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Engine.Platform;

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
        player.WaitForRole(ObjectManager.mRole);
        player.Watch(3);
        player.Photograph("4-valley");
    }

    /// <summary>Where nothing keeps secrets, the game remembers only on which device it runs.</summary>
    [Fact]
    public void A_guest_finds_his_role_when_he_comes_back()
    {
        string saves = Directory.CreateTempSubdirectory("orrin").FullName;
        string name = Visit(player =>
        {
            player.WaitFor<CreateRolePanel>();
            player.Press<CreateRolePanel>("BtnCreateRole");
        });
        Assert.Equal(name, Visit(player =>
        {
            player.WaitFor<ChooseRolePanel>();
            player.Watch(1);
            player.Photograph("back");
            player.Press<ChooseRolePanel>("EnterGameBtn");
        }));
        Directory.Delete(saves, recursive: true);

        string Visit(Action<Player> enter)
        {
            using var services = new Services(options => options with { SaveFolder = saves });
            services.StopGame();
            services.StartGame(new() { SaveFolder = saves, StartsInFirstBattle = false });
            using var player = new Player(services.Profile, "guest");
            Preferences.Set("DeviceID", "his");
            player.WaitFor<LoginPanel>();
            player.Press<LoginPanel>("LoginInBtn");
            player.Press<LoginPanel>("GuideLoginBtn");
            enter(player);
            player.WaitForRole(ObjectManager.mRole);
            return ObjectManager.mRole!.Name;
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
}
