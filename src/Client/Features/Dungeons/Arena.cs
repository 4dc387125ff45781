using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>Fights for a rank, and against enemies whom the player has called out.</summary>
public sealed class Arena : RoleFeature
{
    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, OnReceiveArenaMsg);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, OnReceiveEnemyChallengeMsg);
    }

    /// <summary>Tells now and at each change how many of the day's fights are done, and how many there are.</summary>
    public void CountFor(IListener owner, Action<int, int> tell) => Unbuilt.Here();

    private void OnReceiveArenaMsg(MessageValues read) => Unbuilt.Here();

    private void OnReceiveEnemyChallengeMsg(MessageValues read) => Unbuilt.Here();
}
