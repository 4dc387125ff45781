using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Why a player doesn't get what he has asked for. Whoever finds the reason notes it, and he is told once his request has ended,
/// unless he got another answer.
/// </summary>
internal static class Refusals
{
    // What is in the way of many things.
    public const string Dead = "sys_dead";
    public const string Busy = "sys_busy";
    public const string Fighting = "sys_info_map_string4";

    /// <summary>He can do it only so often in a day.</summary>
    public const string EnoughToday = "sys_enough_today";

    /// <summary>Somebody agrees to what nobody asks any more.</summary>
    public const string TooLate = "team_too_late";

    /// <summary>For what can't be done, whatever the reason: the thing or the person is gone, or somebody was quicker.</summary>
    private const string InVain = "sys_in_vain";

    private const string TooFew = "sys_too_few";
    private const string TooYoung = "sys_too_young";

    private static readonly TimeSpan s_aMoment = TimeSpan.FromSeconds(0.3);

    /// <param name="why">The key of a text.</param>
    /// <param name="values">What stands in its places.</param>
    public static void Note(Player player, string why, params object[] values) => player.State<Reason>().Why = [why, .. values];

    /// <summary>He has too few of a thing.</summary>
    public static void NoteLack(Player player, string item) => Note(player, TooFew, item);

    /// <summary>Whether he has grown enough for something.</summary>
    public static bool HasLevel(Player player, int least)
    {
        if (player.Level < least)
            Note(player, TooYoung, least);
        return player.Level >= least;
    }

    /// <summary>
    /// Tells the dead that they can't do this. A window that opens asks for several things at once, and so he hears it once.
    /// </summary>
    internal static void TellDead(Player player)
    {
        Reason reason = player.State<Reason>();
        if (ServerLoop.Now > reason.Until)
            Notices.Tell(player, Dead);
        reason.Until = ServerLoop.Now + s_aMoment;
    }

    /// <summary>Tells somebody at once why not, where his client gets an answer that it has no words for.</summary>
    internal static void TellNow(Player player)
    {
        Reason reason = player.State<Reason>();
        if (reason.Why is [string why, .. var values])
            Notices.Tell(player, why, values);
        reason.Why = [];
    }

    /// <summary>Lets somebody's request be answered. Nothing that he has pressed ends in silence.</summary>
    /// <param name="isPressed">Otherwise his client has asked by itself, and he only hears a reason that somebody has noted.</param>
    internal static void Watch(Player player, bool isPressed, Action answer)
    {
        Reason reason = player.State<Reason>();
        reason.Why = [];
        reason.Until = default;
        int heard = player.Heard;
        answer();
        if (!player.IsPlayed || player.Heard != heard)
            return;
        if (isPressed && reason.Why.Length == 0)
            Note(player, InVain);
        TellNow(player);
    }

    private sealed class Reason
    {
        public object[] Why { get; set; } = [];

        /// <summary>Until then he doesn't hear again that he is dead, unless he gets another answer in between.</summary>
        public TimeSpan Until { get; set; }
    }
}
