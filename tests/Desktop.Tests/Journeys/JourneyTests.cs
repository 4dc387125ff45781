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
    public void Mouse_and_keyboard_lead_from_the_login_through_the_world() => Travel("journey", Journey.Kind.Road);

    [Fact]
    public void The_first_battle_teaches_all_and_ends_in_the_valley() => Travel("evening", Journey.Kind.Evening);

    [Fact]
    public void A_new_role_hurts_three_before_it_and_none_behind() => Travel("practice", Journey.Kind.Practice);

    [Fact]
    public void A_role_alone_fights_loots_drinks_and_comes_home() => Travel("alone", Journey.Kind.ShortlyAlone);

    [Fact]
    public void All_clothes_can_be_tried_on_and_every_way_out_of_the_wardrobe_gives_the_view_back() =>
        Travel("wardrobe", Journey.Kind.TryOn);

    /// <summary>Who steers late ends in the river, or against the posts of the bridge.</summary>
    [Fact]
    public void A_rider_keeps_to_the_road_at_eight_pictures_a_second() => Travel("slow", Journey.Kind.Ride, 1 / 8.0);

    /// <summary>Each step checks itself, and has its own patience.</summary>
    private static void Travel(string name, Journey.Kind kind, double frameTime = 1 / 30.0)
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
            player.Watch(1);
        Assert.True(journey.Failure == null, journey.Failure);

        // Their callers go on in silence without them.
        Assert.True(Instance.Get<CNpcTalkControl>() != null && Instance.Get<GameOrrin>()!.mCrossMapControl != null);
    }
}
