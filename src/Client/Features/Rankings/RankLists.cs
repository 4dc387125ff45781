using Orrin.Client.Role;

namespace Orrin.Client.Features.Rankings;

/// <summary>Who is the best at what.</summary>
public sealed class RankLists : RoleFeature
{
    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_RANKING, read => RankManager.on_rank(read.All));
}
