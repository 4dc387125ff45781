using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Gives players experience for defeated monsters, and raises their levels.</summary>
internal sealed class Experience : IFeature
{
    private const ActivityKind DoubleHours = ActivityKind.DAILY_ACTIVITY_TYPE_DOUBLE_EXP;

    private const int MaxLevelAdvantage = 5;

    public void Register(FeatureTable features)
    {
        features.OnEntering(ShowNeededExperience);
        features.OnEntering(ShowDoubleHours);
        features.OnActivityHours(DoubleHours, ShowDoubleHours, ShowDoubleHours);
        features.OnChanged(ObjPropDefine.PropLevel, OnLevelChanged);
        features.OnMonsterKilled(static (player, monster) =>
            Gain(player, ExperienceFor(player, monster) * (ActivityHours.IsOpen(player.World, DoubleHours) ? 2 : 1)
            * (100 + Teams.TeamFriends.GainOf(player).Experience) / 100), includesHelpers: true);
    }

    /// <summary>Gives experience, and new levels if it is enough for them.</summary>
    public static void Gain(Player player, long amount)
    {
        if (amount <= 0)
            return;
        amount += WorldLevels.TakeExtra(player, amount);
        Notices.ShowGain(player, "sys_add_exp", amount);
        long exp = player.Get(ObjPropDefine.PropPlayerExp, 0L) + amount;
        int level = player.Level;
        while (exp >= ExperienceForNextLevel(level) && player.World.Tables.Get<LevelPropData>().HasTemplate(level + 1))
            exp -= ExperienceForNextLevel(level++);

        // At the highest level, the experience stops when the bar is full.
        player.Set(ObjPropDefine.PropPlayerExp, Math.Min(exp, ExperienceForNextLevel(level)));
        player.Set(ObjPropDefine.PropLevel, level);
    }

    private static long ExperienceForNextLevel(int level) => 50L * level * (level + 3);

    /// <summary>
    /// The experience for a monster. In the open world it falls when the player is more than a few levels above the monster.
    /// </summary>
    private static long ExperienceFor(Player player, Monster monster)
    {
        float fraction = monster.Scene?.Run is null ? Math.Min(1, (float)(monster.Level + MaxLevelAdvantage) / player.Level) : 1;
        return (long)(monster.Row.Exp * fraction * fraction);
    }

    private static void ShowNeededExperience(Player player) =>
        player.Set(ObjPropDefine.PropPlayerUpgradeExp, ExperienceForNextLevel(player.Level));

    private static void ShowDoubleHours(GameWorld world)
    {
        foreach (Player player in world.Players)
            ShowDoubleHours(player);
    }

    /// <summary>Clients show the hours of double experience like a buff, with the time at which they end.</summary>
    private static void ShowDoubleHours(Player player)
    {
        Record shown = player.Record(DataViewRecordNameDefine.EventBuffRecord);
        shown.Clear();
        if (ActivityHours.RemainingTime(player.World, DoubleHours) is { Ticks: > 0 } remaining)
            shown.Add(1, player.World.UnixTime + (long)remaining.TotalSeconds);
    }

    private static void OnLevelChanged(Player player)
    {
        ShowNeededExperience(player);
        player.Heal(player.MaxHP);
        player.Scene?.BroadcastExcept(player, ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_EFFECT, [player.Id, "Level_Up"]));
    }
}
