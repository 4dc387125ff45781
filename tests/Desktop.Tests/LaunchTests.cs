using System.IO;
using Orrin.Client.Login;
using Orrin.Client.Objects;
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

    [Fact]
    public void A_guest_makes_a_role_and_enters_the_world()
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
        player.WaitUntil(() => ObjectManager.mRole != null, "his role");
        player.Photograph("3-world");
    }
}
