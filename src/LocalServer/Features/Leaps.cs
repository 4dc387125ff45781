using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Shows the leaps of a role to those nearby. They cost energy, which comes back on the ground.</summary>
internal sealed class Leaps : IFeature
{
    private const int Sprint = 5;
    private const int LastLeap = 12;
    private const int LeapCost = 10;
    private const int EnergyPerSecond = 5;
    private static readonly TimeSpan s_second = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        features.OnEntering(Stand);
        features.OnSceneLoaded(Stand);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, Leap);
    }

    /// <summary>Whoever arrives stands on the ground, however he left the last place.</summary>
    private static void Stand(Player player)
    {
        player.State<State>().Stage = 0;
        player.Set(ObjPropDefine.PropJumpSec, 0);
        BeginRecovery(player);
    }

    private static void Leap(Player player, Request request)
    {
        int stage = request.Int();
        var state = player.State<State>();
        player.Set(ObjPropDefine.PropJumpSec, stage);
        state.Stage = stage;
        if (stage is > 0 and <= LastLeap)
            Spend(player, LeapCost);
        BeginRecovery(player);
    }

    private static void BeginRecovery(Player player)
    {
        var state = player.State<State>();
        if (state.IsRecovering)
            return;
        state.IsRecovering = true;
        player.World.Every(s_second, () => state.IsRecovering = Recover(player, state));
    }

    /// <summary>Whether there is more to come.</summary>
    private static bool Recover(Player player, State state)
    {
        int most = player.Get(ObjPropDefine.PropMaxFlyEnergy, 0);
        int energy = player.Get(ObjPropDefine.PropFlyEnergy, 0);
        if (state.Stage == Sprint)
            Spend(player, LeapCost);
        else if (state.Stage == 0)
            player.Set(ObjPropDefine.PropFlyEnergy, Math.Min(most, energy + EnergyPerSecond));
        return player.Scene is not null && (state.Stage != 0 || energy + EnergyPerSecond < most);
    }

    private static void Spend(Player player, int energy)
    {
        // A story, or a quest that begins with a flight there, waits in the air until the player has read what to press.
        player.Set(ObjPropDefine.PropFlyEnergy, player.Duel is { IsStory: true } || Quests.Quests.Running(player).Any(IsFlight)
            ? player.Get(ObjPropDefine.PropMaxFlyEnergy, 0)
            : Math.Max(0, player.Get(ObjPropDefine.PropFlyEnergy, 0) - energy));

        bool IsFlight(Data.Tables.Task quest) => quest.ShowQG.Length > 0 && quest.Scene == $"{player.Scene?.Number}";
    }

    private sealed class State
    {
        public int Stage { get; set; }

        public bool IsRecovering { get; set; }
    }
}
