using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>The errand of the day: one for each player, who comes to one after the other.</summary>
internal static class Errands
{
    private sealed class Last
    {
        public int Day { get; set; }
        public int Quest { get; set; }
    }

    /// <summary>The same until midnight, also for whoever gives it up.</summary>
    /// <param name="open">Those that he can have, which are one at least.</param>
    public static Task Choose(Player player, Task[] open)
    {
        Last last = player.Notes<Last>();
        int place = Array.FindIndex(open, quest => quest.ID == last.Quest);
        if (last.Day != player.World.Today || place < 0)
            place = (place + 1) % open.Length;
        (last.Day, last.Quest) = (player.World.Today, open[place].ID);
        return open[place];
    }

    /// <summary>It teaches more the higher his level is.</summary>
    public static void Teach(Player player) => Experience.Gain(player, (long)player.World.Constant("ErrandExperience") * player.Level);
}
