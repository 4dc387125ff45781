using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>Offline awards: experience, copper and an item for the time in which the role wasn't played.</summary>
[SavedAs("Homecomings")]
internal sealed class OfflineAwards : IFeature
{
    private static readonly TimeSpan s_minAbsence = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_maxCountedAbsence = TimeSpan.FromHours(4);
    private static readonly string[] s_items = ["Item1010001", "Item2010001", "Item3110001"];

    private sealed class Absence
    {
        /// <summary>When the role was last played, in seconds since 1970; 0 if unknown.</summary>
        public long Since { get; set; }
    }

    /// <summary>Set by a login, but not by a change of scene.</summary>
    private sealed class Arrival
    {
        public long AbsenceSeconds { get; set; }
    }

    public void Register(FeatureTable features)
    {
        // A killed server raises no OnLeaving.
        features.OnStart(static world => world.Every(TimeSpan.FromMinutes(1), () =>
        {
            foreach (Player player in world.Players)
                RecordTime(player);
            return true;
        }));
        features.OnLeaving(RecordTime);
        features.OnEntering(static player => player.State<Arrival>().AbsenceSeconds = (long)AbsenceOf(player).TotalSeconds);
        features.OnSceneLoaded(GiveAwards);
    }

    /// <summary>How long the role wasn't played. Only right while it enters the world; after that, the time is recorded again.</summary>
    internal static TimeSpan AbsenceOf(Player player) =>
        TimeSpan.FromSeconds(player.Notes<Absence>().Since is > 0 and var since ? player.World.UnixTime - since : 0);

    /// <summary>
    /// Records the current time as the one at which the role was last played. Until the player has got the awards, the old time is kept,
    /// since the player may leave again while the scene loads.
    /// </summary>
    private static void RecordTime(Player player)
    {
        if (player.State<Arrival>().AbsenceSeconds == 0)
            player.Notes<Absence>().Since = player.World.UnixTime;
    }

    private static void GiveAwards(Player player)
    {
        long absenceSeconds = player.State<Arrival>().AbsenceSeconds;
        player.State<Arrival>().AbsenceSeconds = 0;
        RecordTime(player);
        if (absenceSeconds < s_minAbsence.TotalSeconds || player.Traveller is not null)
            return;

        // The month card raises the limit by half.
        double maxSeconds = s_maxCountedAbsence.TotalSeconds
            * (player.Get(ObjPropDefine.MonthCardEndDate, 0L) > player.World.UnixTime ? 1.5 : 1);
        int awaySeconds = (int)Math.Min(int.MaxValue, absenceSeconds);
        int countedSeconds = (int)Math.Min(awaySeconds, maxSeconds), minutes = countedSeconds / 60;
        long experience = minutes * (2L + player.Level);
        (string item, int count, int copper) =
            (s_items[Random.Shared.Next(s_items.Length)], 1 + (minutes / 30), minutes * (2 + (player.Level / 2)));
        Experience.Gain(player, experience);
        Awards.Give(player, $"CapitalCopper:{copper},{item}:{count}", "letter_home");
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFLINE_INFO, experience, $"CapitalCopper:{copper};{item}|{count}",
            awaySeconds, countedSeconds);
    }
}
