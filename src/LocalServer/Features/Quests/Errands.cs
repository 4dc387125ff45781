using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>The daily quest: one a day for each player, in a fixed order.</summary>
internal static class Errands
{
    private sealed class Last
    {
        public int Day { get; set; }
        public int Quest { get; set; }
    }

    /// <summary>Until midnight, returns the same quest while it is open, even if the player gives it up.</summary>
    /// <param name="open">The quests that the player can take, at least one.</param>
    public static Task Choose(Player player, Task[] open)
    {
        Last last = player.Notes<Last>();
        int index = Array.FindIndex(open, quest => quest.ID == last.Quest);
        if (last.Day != player.World.Today || index < 0)
            index = (index + 1) % open.Length;
        (last.Day, last.Quest) = (player.World.Today, open[index].ID);
        return open[index];
    }

    public static void GiveExperience(Player player) =>
        Experience.Gain(player, (long)player.World.Constant("ErrandExperience") * player.Level);
}
