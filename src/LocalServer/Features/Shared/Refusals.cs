using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Tells players why a request was refused. Code that refuses a request notes the reason with <see cref="Note"/>. If the player gets no
/// other answer to the request, the reason is shown.
/// </summary>
internal static class Refusals
{
    // Reasons that several features give.
    public const string Dead = "sys_dead";
    public const string Busy = "sys_busy";
    public const string Fighting = "sys_info_map_string4";

    /// <summary>The limit of the day is reached.</summary>
    public const string EnoughToday = "sys_enough_today";

    /// <summary>The player has accepted an offer that is no longer open.</summary>
    public const string TooLate = "team_too_late";

    /// <summary>For requests of players without a noted reason. Usually the target is gone, or another player was faster.</summary>
    private const string NoReason = "sys_in_vain";

    private const string TooFewItems = "sys_too_few";
    private const string LevelTooLow = "sys_too_young";

    private static readonly TimeSpan s_deadNoticeInterval = TimeSpan.FromSeconds(0.3);

    /// <param name="key">The key of the text to show.</param>
    /// <param name="values">Replace the placeholders of the text.</param>
    public static void Note(Player player, string key, params object[] values) => player.State<Reason>().Text = [key, .. values];

    /// <summary>Notes that the player has too few of an item.</summary>
    public static void NoteMissingItem(Player player, string item) => Note(player, TooFewItems, item);

    /// <summary>Whether the player's level is high enough. If not, this is noted.</summary>
    public static bool HasLevel(Player player, int minLevel)
    {
        if (player.Level < minLevel)
            Note(player, LevelTooLow, minLevel);
        return player.Level >= minLevel;
    }

    /// <summary>
    /// Tells a dead player that this isn't possible. Limits how often, since a window that opens may send several requests at once.
    /// </summary>
    internal static void ShowDead(Player player)
    {
        Reason reason = player.State<Reason>();
        if (ServerLoop.Now > reason.QuietUntil)
            Notices.Show(player, Dead);
        reason.QuietUntil = ServerLoop.Now + s_deadNoticeInterval;
    }

    /// <summary>Shows the noted reason at once. For requests that get another answer, which would suppress it.</summary>
    internal static void ShowNow(Player player)
    {
        Reason reason = player.State<Reason>();
        if (reason.Text is [string key, .. var values])
            Notices.Show(player, key, values);
        reason.Text = [];
    }

    /// <summary>Runs the handlers of a request. If the player gets no answer, shows why the request was refused.</summary>
    /// <param name="isOwnRequest">Whether the player has made the request. If the client made it on its own, only noted reasons are
    /// shown.</param>
    internal static void RunRequest(Player player, bool isOwnRequest, Action handle)
    {
        Reason reason = player.State<Reason>();
        reason.Text = [];
        reason.QuietUntil = default;
        int sentBefore = player.SentMessageCount;
        handle();
        if (!player.IsOnline || player.SentMessageCount != sentBefore)
            return;
        if (isOwnRequest && reason.Text.Length == 0)
            Note(player, NoReason);
        ShowNow(player);
    }

    private sealed class Reason
    {
        public object[] Text { get; set; } = [];

        /// <summary>Until this time, <see cref="ShowDead"/> shows nothing.</summary>
        public TimeSpan QuietUntil { get; set; }
    }
}
