using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Shows the leaps of a role to other players. Leaps cost energy, which is restored on the ground.</summary>
internal sealed class Leaps : IFeature
{
    private const int SprintStage = 5;
    private const int LastLeapStage = 12;

    /// <summary>The energy for each leap, and for each second of a sprint.</summary>
    private const int LeapCost = 10;

    private const int EnergyPerSecond = 5;
    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        features.OnEntering(Land);
        features.OnSceneLoaded(Land);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, Leap);
    }

    /// <summary>A role that enters a scene stands on the ground, even if it left the previous scene during a leap.</summary>
    private static void Land(Player player)
    {
        player.State<State>().Stage = 0;
        player.Set(ObjPropDefine.PropJumpSec, 0);
        StartRecovery(player);
    }

    private static void Leap(Player player, Request request)
    {
        int stage = request.Int();
        var state = player.State<State>();
        player.Set(ObjPropDefine.PropJumpSec, stage);
        state.Stage = stage;
        if (stage is > 0 and <= LastLeapStage)
            SpendEnergy(player, LeapCost);
        StartRecovery(player);
    }

    private static void StartRecovery(Player player)
    {
        var state = player.State<State>();
        if (state.IsRecovering)
            return;
        state.IsRecovering = true;
        player.World.Every(s_updateInterval, () => state.IsRecovering = Recover(player, state));
    }

    /// <summary>Updates the energy once a second. False when nothing is left to do.</summary>
    private static bool Recover(Player player, State state)
    {
        int maxEnergy = player.Get(ObjPropDefine.PropMaxFlyEnergy, 0);
        int energy = player.Get(ObjPropDefine.PropFlyEnergy, 0);
        if (state.Stage == SprintStage)
            SpendEnergy(player, LeapCost);
        else if (state.Stage == 0)
            player.Set(ObjPropDefine.PropFlyEnergy, Math.Min(maxEnergy, energy + EnergyPerSecond));
        return player.Scene is not null && (state.Stage != 0 || energy + EnergyPerSecond < maxEnergy);
    }

    private static void SpendEnergy(Player player, int energy)
    {
        // During a story, or a quest that begins with a flight in this scene, the energy stays full: the role waits in the air until the
        // player has read what to press.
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
