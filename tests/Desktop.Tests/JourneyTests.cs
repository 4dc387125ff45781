using System.IO;
using Orrin.Desktop.Journeys;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests;

public sealed class JourneyTests
{
    /// <summary>Each step checks itself, and has its own patience.</summary>
    [Fact]
    public void Mouse_and_keyboard_lead_from_the_login_through_the_world()
    {
        using var services = new Services();
        using var player = new Player(services.Profile, "journey");
        var journey = Journey.Begin(services.Game, Path.Combine(Folders.Packaged, "../pictures/journey"));
        while (!journey.IsOver)
            player.Watch(1);
        Assert.True(journey.Failure == null, journey.Failure);
    }
}
