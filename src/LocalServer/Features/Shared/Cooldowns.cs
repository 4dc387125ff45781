using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>The cooldowns of a role, by number. For a skill, the number is that of its category.</summary>
public sealed class Cooldowns : IFeature
{
    // Columns. Both times are those of SteadyClock, in milliseconds.
    private const int StartColumn = 1;
    private const int EndColumn = 2;

    /// <summary>Longer times are shown in minutes.</summary>
    private static readonly TimeSpan s_maxShownInSeconds = TimeSpan.FromMinutes(2);

    public void Register(FeatureTable features) => features.OnEntering(RemoveInvalid);

    public static void Start(Player player, int id, TimeSpan duration)
    {
        Clear(player, id);
        long now = SteadyClock.Milliseconds;
        if (duration > TimeSpan.Zero)
            Of(player).Add(id, now, now + (long)duration.TotalMilliseconds);
    }

    /// <summary>How long the cooldown still lasts; zero or less if it is over.</summary>
    public static TimeSpan Remaining(Player player, int id) =>
        TimeSpan.FromMilliseconds(Of(player).ValueOf(id, EndColumn, 0L) - SteadyClock.Milliseconds);

    /// <summary>Whether the cooldown isn't over yet. If so, the remaining time is noted as the reason for the refusal.</summary>
    public static bool Refuses(Player player, int id) => Refuses(player, Remaining(player, id));

    internal static bool Refuses(Player player, TimeSpan remaining)
    {
        if (remaining <= TimeSpan.Zero)
            return false;
        bool isLong = remaining > s_maxShownInSeconds;
        Refusals.Note(player, isLong ? "sys_too_soon_minutes" : "sys_too_soon",
            (int)Math.Ceiling(isLong ? remaining.TotalMinutes : remaining.TotalSeconds));
        return true;
    }

    public static void Clear(Player player, int id)
    {
        if (Of(player).Find(0, id) is >= 0 and var row)
            Of(player).RemoveAt(row);
    }

    private static Record Of(Player player) => player.Record(DataViewRecordNameDefine.CoolDownId);

    /// <summary>Removes cooldowns that start in the future: when the computer restarts, the steady clock begins anew.</summary>
    private static void RemoveInvalid(Player player)
    {
        for (int row = Of(player).Count - 1; row >= 0; row--)
        {
            if (Of(player).Get<long>(row, StartColumn) > SteadyClock.Milliseconds)
                Of(player).RemoveAt(row);
        }
    }
}
