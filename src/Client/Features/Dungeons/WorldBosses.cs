/*
 * Connects the player's role with the server's messages about world bosses. OnEnter registers the
 * handlers, and OnReady starts WorldBossManager and asks which bosses can be fought. Other code
 * can follow the answers through the listener lists, which belong to this feature and so to one
 * role.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What the player's role hears of the bosses of the world.</summary>
public sealed class WorldBosses : RoleFeature
{
    // Told when the server has answered about them.
    public Listeners<WorldBosses> QueryBossBaseInfo { get; } = new();
    public Listeners<WorldBosses> QueryBossRankInfo { get; } = new();
    public Listeners<WorldBosses> QueryBossSelfRankInfo { get; } = new();
    public Listeners<WorldBosses> QueryEliteStateInfo { get; } = new();
    public Listeners<WorldBosses> QuerySingleEliteInfo { get; } = new();

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, OnMsgWorldBossCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, OnMsgBossBorn);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, OnPracticeSecret);
        // Passes on the whole list, with its first value, rather than the reader and its position.
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, read => WorldBossManager.RespondBossListen(read.All));
    }

    public override void OnReady()
    {
        // Comes before the query, so that the manager has been started when the answer arrives.
        WorldBossManager.Init();
        OnClientQueryBossState();
    }

    /// <summary>Asks which bosses can be fought now.</summary>
    public static void OnClientQueryBossState() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, MessageDefine.CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE);

    private void OnMsgWorldBossCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgBossBorn(MessageValues read) => Unbuilt.Here();

    private void OnPracticeSecret(MessageValues read) => Unbuilt.Here();
}
