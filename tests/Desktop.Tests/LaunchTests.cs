/*
 * Launches the whole client against local services and goes through the login as a guest, by
 * clicks on the panels. Each test owns its Services and Player instead of sharing a fixture,
 * because the launch itself is tested. Services come first, as the player needs their profile, and
 * are disposed of last.
 */
using System.IO;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests;

/// <summary>The launch and the login.</summary>
public sealed class LaunchTests
{
    [Fact]
    public void AGuestCreatesARoleAndEntersTheValley()
    {
        using var services = new Services();
        using var player = new Player(services.Profile, "guest");
        player.WaitFor<LoginPanel>();
        player.Wait(3);
        player.TakeScreenshot("1-login");
        player.Click<LoginPanel>("LoginInBtn");
        player.TakeScreenshot("2-accounts");
        player.Click<LoginPanel>("GuideLoginBtn");
        player.WaitFor<CreateRolePanel>();
        player.Wait(3);
        player.TakeScreenshot("3-role");
        player.Click<CreateRolePanel>("BtnCreateRole");
        player.WaitForRole(ObjectManager.mRole);
        player.Wait(3);
        player.TakeScreenshot("4-valley");
    }

    /// <summary>Without a secure storage, the game recognizes guests by their device only.</summary>
    [Fact]
    public void AGuestFindsTheRoleAgain()
    {
        string saves = Directory.CreateTempSubdirectory("orrin").FullName;
        // The first run has to create a role, the second must be offered the existing one. A wrong
        // panel therefore fails the wait, and a wrong role fails the comparison of names.
        string name = PlayOnce(player =>
        {
            player.WaitFor<CreateRolePanel>();
            player.Click<CreateRolePanel>("BtnCreateRole");
        });
        Assert.Equal(name, PlayOnce(player =>
        {
            player.WaitFor<ChooseRolePanel>();
            player.Wait(1);
            player.TakeScreenshot("back");
            player.Click<ChooseRolePanel>("EnterGameBtn");
        }));
        Directory.Delete(saves, recursive: true);

        // Starts and ends a complete session, so only the files in the save folder connect the two
        // runs.
        string PlayOnce(Action<Player> enter)
        {
            using var services = new Services(options => options with { SaveFolder = saves });
            // Replaces the running game server by one with its own options, before any client
            // connects.
            services.StopGame();
            services.StartGame(new() { SaveFolder = saves, StartsInFirstBattle = false });
            using var player = new Player(services.Profile, "guest");
            // Both runs need the same device and have to set it before the login, which identifies
            // the guest by it.
            Preferences.Set("DeviceID", "his");
            player.WaitFor<LoginPanel>();
            player.Click<LoginPanel>("LoginInBtn");
            player.Click<LoginPanel>("GuideLoginBtn");
            enter(player);
            player.WaitForRole(ObjectManager.mRole);
            return ObjectManager.mRole!.Name;
        }
    }

    [Fact]
    public void ContinuesOnceThereIsAConnection()
    {
        using var services = new Services();
        services.StopWeb();
        using var player = new Player(services.Profile, "late");
        player.ClickInLauncher("btnConfirm");
        player.Wait(1);
        player.TakeScreenshot("1-no-service");
        services.StartWeb();
        // The same button tries again, so the launcher must have survived the failed attempt.
        player.ClickInLauncher("btnConfirm");
        player.WaitFor<LoginPanel>();
    }
}
