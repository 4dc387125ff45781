/*
 * Replaces the time marks in the texts of all tables derived from TextData, changing the rows in
 * place. Fill gets the known times from Find once, then checks and rewrites text by text. It is an
 * iterator, so nothing happens until the caller enumerates it, and texts are only complete once
 * that has run to the end. TableImporter does so before it adds the tables to the job.
 */
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Data.Tables;

namespace Orrin.Packer.Importers;

/// <summary>
/// Inserts times from the tables into texts, so that both always agree: "[time arena]" becomes the hour at which the arena gives its
/// awards.
/// </summary>
internal static partial class TextTimes
{
    /// <returns>The texts that contain an unknown time.</returns>
    public static IEnumerable<TableFault> Fill(TableSource tables)
    {
        Dictionary<string, string> times = Find(tables);
        foreach (var (table, text) in
            from table in TableSource.Assets.Keys
            where table.IsSubclassOf(typeof(TextData))
            from text in ((TextData)tables.Get(table)).GetAll()
            select (table, text))
        {
            // This must come before the replacement, which turns unknown marks into nothing.
            foreach (Match place in Place().Matches(text.Value).Where(place => !times.ContainsKey(place.Groups[1].Value)))
                yield return tables.FaultAt(text, table, $"{place.Value} isn't known; there are {string.Join(", ", times.Keys)}");
            text.Value = Place().Replace(text.Value, place => times.GetValueOrDefault(place.Groups[1].Value, ""));
        }
    }

    /// <summary>
    /// HoursOf takes the first day that has the activity and sorts its starts as text, so First and
    /// Last are the earliest and latest only while hours have two digits.
    /// </summary>
    private static Dictionary<string, string> Find(TableSource tables)
    {
        var constants = tables.Get<GameConfigData>();
        var election = ElectionCalendar.Of(constants)!;
        // Its start is in seconds: 72000 becomes "20:00".
        WeekDayUnit greatFight = tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.GVG)!.Units[0];
        return new()
        {
            ["boss-noon"] = HoursOf(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS).First(),
            ["boss-night"] = HoursOf(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS).Last(),
            ["arena"] = $"{tables.Get<ArenaData>().GetAll()[0].RankRewardTime}:00",
            ["cross-battle"] = HoursOf(ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE).First(),
            ["election"] = $"{election.Begins:HH:mm}",
            ["great-fight"] = $"{TimeSpan.FromSeconds(greatFight.start):hh\\:mm}",
            ["great-fight-day"] = tables.Get<UiStringData>().Find($"CampBattle_Week_{greatFight.Week}")!.Value,
            ["melee-drop"] = tables.Get<MeleeBattleTimeData>().GetAll()[0].meliminateTimeList[0],
            ["vote"] = $"{election.Votes:HH:mm}",
            ["weekly-score"] = constants.Find("WeeklyScoreCloseTime")!.Value,
        };

        // The hours of one day, since they are the same every day.
        IEnumerable<string> HoursOf(ActivityKind kind) => tables.Get<ActivityTimeDownData>().GetAll()
            .Select(day => day.Units.FindAll(unit => unit.ActivityID == (int)kind))
            .First(static units => units.Count > 0).Select(static unit => unit.start).Order();
    }

    /// <summary>
    /// Group 1 is the name, "arena" in "[time arena]". A mark in another form, such as "[Time
    /// arena]", doesn't match and stays in the text unreported.
    /// </summary>
    [GeneratedRegex(@"\[time ([\w-]+)\]")]
    private static partial Regex Place();
}
