using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>While nobody plays a role it goes on a little by itself, and has found something when its player comes back.</summary>
internal sealed class Homecomings : IFeature
{
    private static readonly TimeSpan s_least = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_most = TimeSpan.FromHours(4);
    private static readonly string[] s_finds = ["Item1010001", "Item2010001", "Item3110001"];

    private sealed class Absence
    {
        /// <summary>When somebody last played the role; 0 if that isn't known.</summary>
        public long Since { get; set; }
    }

    /// <summary>He has just come, and not only into another scene.</summary>
    private sealed class Arrival
    {
        public long Away { get; set; }
    }

    public void Register(FeatureTable features)
    {
        // A server that is killed tells nobody that he leaves.
        features.OnStart(static world => world.Every(TimeSpan.FromMinutes(1), () =>
        {
            foreach (Player player in world.Players)
                Leave(player);
            return true;
        }));
        features.OnLeaving(Leave);
        features.OnArriving(static player => player.State<Arrival>().Away = (long)AwayFor(player).TotalSeconds);
        features.OnReady(Welcome);
    }

    /// <summary>For how long nobody has played the role, as it arrives.</summary>
    internal static TimeSpan AwayFor(Player player) =>
        TimeSpan.FromSeconds(player.Notes<Absence>().Since is > 0 and var since ? player.World.Seconds - since : 0);

    private static void Leave(Player player) => player.Notes<Absence>().Since = player.World.Seconds;

    private static void Welcome(Player player)
    {
        long absence = player.State<Arrival>().Away;
        player.State<Arrival>().Away = 0;
        Leave(player);
        if (absence < s_least.TotalSeconds || player.Traveller is not null)
            return;

        // The month card counts half as much again.
        double limit = s_most.TotalSeconds * (player.Get(ObjPropDefine.MonthCardEndDate, 0L) > player.World.Seconds ? 1.5 : 1);
        int away = (int)Math.Min(int.MaxValue, absence), counted = (int)Math.Min(away, limit), minutes = counted / 60;
        long experience = minutes * (2L + player.Level);
        (string find, int count, int copper) =
            (s_finds[Random.Shared.Next(s_finds.Length)], 1 + (minutes / 30), minutes * (2 + (player.Level / 2)));
        Experience.Gain(player, experience);
        Awards.Give(player, $"CapitalCopper:{copper},{find}:{count}", "letter_home");
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFLINE_INFO, experience, $"CapitalCopper:{copper};{find}|{count}", away, counted);
    }
}
