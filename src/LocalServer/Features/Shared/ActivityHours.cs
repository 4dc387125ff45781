using System.Globalization;
using Orrin.Data.Tables;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Knows when activities take place, from the table "ActivityTimeDown", which clients read too. Also has commands for the console that
/// move the clock forward.
/// </summary>
public sealed class ActivityHours : IFeature
{
    private const int DaysOfWeek = 7;

    public void Register(FeatureTable features)
    {
        features.OnCommand("time", "time 19:59        moves the clock forward to this hour, today or tomorrow", AdvanceToHour);
        features.OnCommand("day", "day 5             moves the clock forward to the next Friday; 0 is Sunday", AdvanceToDay);
        features.OnCommand("days", "days 31           moves the clock forward by 31 days", static (player, words) =>
            Advance(player.World, player.World.Now.AddDays(PlayerCommands.ParseCount(words[0]))));
        features.OnCommand("open", "open 33           moves the clock forward to the beginning of this activity",
            static (player, words) => AdvanceToChange(player.World, words[0], isOpen: true));
        features.OnCommand("close", "close 33          moves the clock forward to the end of this activity",
            static (player, words) => AdvanceToChange(player.World, words[0], isOpen: false));
    }

    /// <summary>Whether an activity takes place now. See also <see cref="FeatureTable.OnActivityHours"/>.</summary>
    public static bool IsOpen(GameWorld world, ActivityKind activity) => Table(world).IsOpen((int)activity, world.Now.DateTime);

    /// <summary>Runs one action when an activity begins, or soon if it takes place already, and another when it ends.</summary>
    public static void Watch(GameWorld world, ActivityKind activity, Action<GameWorld> begin, Action<GameWorld> end)
    {
        bool wasOpen = false;
        world.After(TimeSpan.Zero, Check);

        void Check()
        {
            if (Table(world).NextChange((int)activity, world.Now.DateTime) is { } next)
                world.At(next, Check);

            // An activity that ended while the server was off or the computer slept doesn't begin any more.
            if (wasOpen == (IsOpen(world, activity) && !world.WasMissed(RemainingTime(world, activity))))
                return;
            wasOpen = !wasOpen;
            (wasOpen ? begin : end)(world);
        }
    }

    /// <summary>The next time that falls on this day of the week; the given time if it does already.</summary>
    public static DateTimeOffset NextDayOfWeek(DateTimeOffset time, DayOfWeek day) =>
        time.AddDays((day - time.DayOfWeek + DaysOfWeek) % DaysOfWeek);

    /// <summary>The time until an activity ends; zero if it doesn't take place now.</summary>
    public static TimeSpan RemainingTime(GameWorld world, ActivityKind activity) =>
        IsOpen(world, activity) && Table(world).NextChange((int)activity, world.Now.DateTime) is { } end
            ? end - world.Now.DateTime
            : TimeSpan.Zero;

    /// <summary>Moves the calendar forward to the next beginning of an activity.</summary>
    public static void AdvanceToNext(GameWorld world, ActivityKind activity)
    {
        do
            world.AdvanceTo(Table(world).NextChange((int)activity, world.Now.DateTime)
                ?? throw new InvalidOperationException($"{activity} has no hours."));
        while (!IsOpen(world, activity));
    }

    private static ActivityTimeDownData Table(GameWorld world) => world.Tables.Get<ActivityTimeDownData>();

    private static string AdvanceToChange(GameWorld world, string id, bool isOpen)
    {
        var activity = (ActivityKind)int.Parse(id, CultureInfo.InvariantCulture);
        if (Table(world).NextChange((int)activity, world.Now.DateTime) is not { } next)
            return $"Activity {id} has no hours.";
        return IsOpen(world, activity) == isOpen ? $"Activity {id} is {(isOpen ? "on" : "over")} already." : Advance(world, next);
    }

    private static string AdvanceToHour(Player player, string[] words) =>
        Advance(player.World, player.World.NextTimeAt(TimeOnly.Parse(words[0], CultureInfo.InvariantCulture)));

    private static string AdvanceToDay(Player player, string[] words) =>
        Advance(player.World, NextDayOfWeek(player.World.Now.AddDays(1), (DayOfWeek)int.Parse(words[0], CultureInfo.InvariantCulture)));

    private static string Advance(GameWorld world, DateTimeOffset time)
    {
        world.AdvanceTo(time);
        return string.Create(CultureInfo.InvariantCulture, $"It is {world.Now:dddd, d MMMM, HH:mm}.");
    }
}
