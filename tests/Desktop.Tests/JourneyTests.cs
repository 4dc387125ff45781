using System.IO;
using Orrin.Client.App;
using Orrin.Client.Quests.Talk;
using Orrin.Desktop.Journeys;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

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

        // Their callers go on in silence without them.
        Assert.True(Instance.Get<CNpcTalkControl>() != null && Instance.Get<GameOrrin>()!.mCrossMapControl != null);
    }
}
