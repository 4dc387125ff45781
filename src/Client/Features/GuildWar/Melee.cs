/*
 * On entry, registers the melee record for mirroring and one handler for the server's chaos fight
 * messages; the listener lists exist from construction, so others can subscribe before that.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The guilds' melee.</summary>
public sealed class Melee : RoleFeature
{
    public readonly MeleeRecordData meleeRecordData = new();

    public Listeners<Melee> meleeInfoCallBack { get; } = new();
    public Listeners<Melee> meleeBossRankCallBack { get; } = new();
    public Listeners<Melee> meleeGuardInfoCallBack { get; } = new();

    public override void OnEnter()
    {
        Mirror(meleeRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, OnMsgMeleeCallBack);
    }

    private void OnMsgMeleeCallBack(MessageValues read) => Unbuilt.Here();
}
