using System.Diagnostics;
using System.IO;
using System.Linq;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests;

/// <summary>From the program's start into the valley, as players go it.</summary>
public sealed class LaunchTests : IDisposable
{
    private readonly GameWindow _window = new(new("launch") { IsOffscreen = true, Width = 1280, Height = 720 });
    private readonly string _userData = Directory.CreateTempSubdirectory("orrin").FullName;

    public LaunchTests() => Folders.UserData = _userData;

    public void Dispose()
    {
        _window.Dispose();
        Directory.Delete(_userData, recursive: true);
    }

    /// <summary>What a scene or a role takes, the next one must find free again.</summary>
    [Fact]
    public void A_guest_makes_a_role_and_goes_through_the_world()
    {
        using var services = new Services();
        using var player = new Player(_window, services.Profile, "guest");
        player.Press<LoginPanel>("LoginInBtn");
        player.Photograph("1-accounts");
        player.Press<LoginPanel>("GuideLoginBtn");
        player.WaitFor<CreateRolePanel>();
        player.Watch(3);
        player.Photograph("2-role");
        player.Press<CreateRolePanel>("BtnCreateRole");
        WaitForRole(player);
        player.Photograph("3-world");

        Travel(2);
        Reconnect();
        var early = new Footprint();
        Travel(8);
        Reconnect();
        Reconnect();
        string grown = string.Join("\n", new Footprint().GrownSince(early));
        Assert.True(grown.Length == 0, grown);

        void Reconnect()
        {
            services.Game.CloseConnections();
            WaitForRole(player);

            // Who is thrown out again at once is asked whether to go on.
            var ready = Stopwatch.StartNew();
            player.WaitUntil(() => ready.Elapsed.TotalSeconds > 1, "nothing");
        }

        void Travel(int scenes)
        {
            for (int i = 0; i < scenes; i++)
            {
                services.Game.Change(world => world.Players.Single().GoTo(world.FirstScene));
                WaitForRole(player);
            }
        }
    }

    private static void WaitForRole(Player player)
    {
        CRoleObject? last = ObjectManager.mRole;
        player.WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } role && role != last, "his role");
    }
}
