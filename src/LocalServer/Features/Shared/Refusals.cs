using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Tells players why a request was refused. Code that refuses notes the reason with <see cref="Note"/>. When the request ends without
/// another answer, the player is told.
/// </summary>
internal static class Refusals
{
    // Reasons that many features need.
    public const string Dead = "sys_dead";
    public const string Busy = "sys_busy";
    public const string Fighting = "sys_info_map_string4";

    /// <summary>The limit of the day is reached.</summary>
    public const string EnoughToday = "sys_enough_today";

    /// <summary>The player accepts an offer that is no longer open.</summary>
    public const string TooLate = "team_too_late";

    /// <summary>If no reason was noted. Usually the target is gone, or somebody else was faster.</summary>
    private const string InVain = "sys_in_vain";

    private const string TooFew = "sys_too_few";
    private const string TooYoung = "sys_too_young";

    private static readonly TimeSpan s_aMoment = TimeSpan.FromSeconds(0.3);

    /// <param name="key">The key of the text to show.</param>
    /// <param name="values">Fill the places in the text.</param>
    public static void Note(Player player, string key, params object[] values) => player.State<Reason>().Why = [key, .. values];

    /// <summary>Notes that the player has too few of an item.</summary>
    public static void NoteMissingItem(Player player, string item) => Note(player, TooFew, item);

    /// <summary>Whether the player's level is high enough. If not, this is noted.</summary>
    public static bool HasLevel(Player player, int minLevel)
    {
        if (player.Level < minLevel)
            Note(player, TooYoung, minLevel);
        return player.Level >= minLevel;
    }

    /// <summary>
    /// Tells a dead player that he can't do this, but only once in a moment: a window that opens may make several requests.
    /// </summary>
    internal static void ShowDead(Player player)
    {
        Reason reason = player.State<Reason>();
        if (ServerLoop.Now > reason.Until)
            Notices.Show(player, Dead);
        reason.Until = ServerLoop.Now + s_aMoment;
    }

    /// <summary>Tells the reason at once. For requests whose answer doesn't let the client show one.</summary>
    internal static void ShowNow(Player player)
    {
        Reason reason = player.State<Reason>();
        if (reason.Why is [string key, .. var values])
            Notices.Show(player, key, values);
        reason.Why = [];
    }

    /// <summary>Runs the handler of a request and makes sure that the player gets an answer, or is told why not.</summary>
    /// <param name="isPressed">Whether the player has made the request himself. If the client made it on its own, only reasons that were
    /// noted are told.</param>
    internal static void RunRequest(Player player, bool isPressed, Action answer)
    {
        Reason reason = player.State<Reason>();
        reason.Why = [];
        reason.Until = default;
        int heard = player.SentMessageCount;
        answer();
        if (!player.IsOnline || player.SentMessageCount != heard)
            return;
        if (isPressed && reason.Why.Length == 0)
            Note(player, InVain);
        ShowNow(player);
    }

    private sealed class Reason
    {
        public object[] Why { get; set; } = [];

        /// <summary>Until this time he isn't told again that he is dead.</summary>
        public TimeSpan Until { get; set; }
    }
}
