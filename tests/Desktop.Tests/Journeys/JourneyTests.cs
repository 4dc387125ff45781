using System.IO;
using Orrin.Client.App;
using Orrin.Client.Quests.Talk;
using Orrin.Desktop.Journeys;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests.Journeys;

public sealed class JourneyTests
{
    [Fact]
    public void MouseAndKeyboardLeadFromTheLoginThroughTheWorld() => Run("journey", Journey.Kind.Road);

    [Fact]
    public void TheFirstBattleTeachesEverythingAndEndsInTheValley() => Run("evening", Journey.Kind.Evening);

    [Fact]
    public void ANewRoleHitsThreeEnemiesInFrontAndNoneBehind() => Run("practice", Journey.Kind.Practice);

    [Fact]
    public void AutoCombatFightsLootsDrinksAndReturns() => Run("alone", Journey.Kind.ShortlyAlone);

    [Fact]
    public void AllClothesCanBeTriedOnAndLeavingTheWardrobeRestoresTheView() =>
        Run("wardrobe", Journey.Kind.TryOn);

    /// <summary>A rider who steers too late ends in the river, or at the posts of the bridge.</summary>
    [Fact]
    public void ARiderStaysOnTheRoadAtEightFramesPerSecond() => Run("slow", Journey.Kind.Ride, 1 / 8.0);

    /// <summary>The journey checks its results itself, and fails if a wait takes too long.</summary>
    private static void Run(string name, Journey.Kind kind, double frameTime = 1 / 30.0)
    {
        using var services = new Services();
        if (kind is Journey.Kind.Road or Journey.Kind.Evening)
        {
            services.StopGame();
            services.StartGame(new() { StartsInFirstBattle = kind == Journey.Kind.Evening });
        }
        using var player = new Player(services.Profile, name) { FrameTime = frameTime };
        var journey = Journey.Begin(services.Game, Path.Combine(Folders.Packaged, "../pictures", name), kind);
        while (!journey.IsOver)
            player.Wait(1);
        Assert.True(journey.Failure == null, journey.Failure);

        // Code that uses these components doesn't report that they are missing.
        Assert.True(Instance.Get<CNpcTalkControl>() != null && Instance.Get<GameOrrin>()!.mCrossMapControl != null);
    }
}
