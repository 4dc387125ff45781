using System.Globalization;
using Orrin.Data.Tables;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Knows when activities take place, from the table "ActivityTimeDown", which clients read too. The console can move the time on to the
/// next one.
/// </summary>
public sealed class ActivityHours : IFeature
{
    private const int DaysOfWeek = 7;

    public void Register(FeatureTable features)
    {
        features.OnCommand("time", "time 19:59        moves the clock on to that hour, today or tomorrow", MoveToHour);
        features.OnCommand("day", "day 5             moves it on to the next Friday; 0 is Sunday", MoveToDay);
        features.OnCommand("days", "days 31           moves it on by so many days", static (player, words) =>
            MoveOn(player.World, player.World.Now.AddDays(PlayerCommands.ParseCount(words[0]))));
        features.OnCommand("open", "open 33           moves it on to when that activity begins",
            static (player, words) => MoveTo(player.World, words[0], isOpen: true));
        features.OnCommand("close", "close 33          moves it on to when that activity ends",
            static (player, words) => MoveTo(player.World, words[0], isOpen: false));
    }

    /// <summary>Whether an activity takes place now. See also <see cref="FeatureTable.OnActivityHours"/>.</summary>
    public static bool IsOpen(GameWorld world, ActivityKind activity) => Table(world).IsOpen((int)activity, world.Now.DateTime);

    /// <summary>Runs an action at each beginning and end of an activity.</summary>
    public static void Watch(GameWorld world, ActivityKind activity, Action<GameWorld> begin, Action<GameWorld> end)
    {
        bool wasOpen = false;
        world.After(TimeSpan.Zero, Check);

        void Check()
        {
            if (Table(world).NextChange((int)activity, world.Now.DateTime) is { } next)
                world.At(next, Check);

            // An activity that was over before the computer woke up isn't announced any more.
            if (wasOpen == (IsOpen(world, activity) && !world.WasMissed(RemainingTime(world, activity))))
                return;
            wasOpen = !wasOpen;
            (wasOpen ? begin : end)(world);
        }
    }

    /// <summary>Moves a time on to the given day of the week; the same day if it is one already.</summary>
    public static DateTimeOffset NextDayOfWeek(DateTimeOffset time, DayOfWeek day) =>
        time.AddDays((day - time.DayOfWeek + DaysOfWeek) % DaysOfWeek);

    /// <summary>How long an activity still lasts.</summary>
    public static TimeSpan RemainingTime(GameWorld world, ActivityKind activity) =>
        IsOpen(world, activity) && Table(world).NextChange((int)activity, world.Now.DateTime) is { } end
            ? end - world.Now.DateTime
            : TimeSpan.Zero;

    /// <summary>Moves the calendar on to the next beginning of an activity.</summary>
    public static void AdvanceToNext(GameWorld world, ActivityKind activity)
    {
        do
            world.AdvanceTo(Table(world).NextChange((int)activity, world.Now.DateTime)
                ?? throw new InvalidOperationException($"{activity} has no hours."));
        while (!IsOpen(world, activity));
    }

    private static ActivityTimeDownData Table(GameWorld world) => world.Tables.Get<ActivityTimeDownData>();

    private static string MoveTo(GameWorld world, string word, bool isOpen)
    {
        var activity = (ActivityKind)int.Parse(word, CultureInfo.InvariantCulture);
        if (Table(world).NextChange((int)activity, world.Now.DateTime) is not { } next)
            return $"Activity {word} has no hours.";
        return IsOpen(world, activity) == isOpen ? $"Activity {word} is {(isOpen ? "on" : "over")} already." : MoveOn(world, next);
    }

    private static string MoveToHour(Player player, string[] words) =>
        MoveOn(player.World, player.World.NextTimeAt(TimeOnly.Parse(words[0], CultureInfo.InvariantCulture)));

    private static string MoveToDay(Player player, string[] words) =>
        MoveOn(player.World, NextDayOfWeek(player.World.Now.AddDays(1), (DayOfWeek)int.Parse(words[0], CultureInfo.InvariantCulture)));

    private static string MoveOn(GameWorld world, DateTimeOffset time)
    {
        world.AdvanceTo(time);
        return string.Create(CultureInfo.InvariantCulture, $"It is {world.Now:dddd, d MMMM, HH:mm}.");
    }
}
