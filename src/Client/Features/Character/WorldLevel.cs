/*
 * Holds the world level and gives access to the role's experience values for it, raising Changed
 * on updates. OnReady sends a request, and WorldLevelCallBack stores the level from the answer.
 * The experience values are read from the role's properties at each access.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>The highest level of all roles. Players far below it can gain extra experience.</summary>
public sealed class WorldLevel : RoleFeature
{
    /// <summary>0 until the server has sent it.</summary>
    public int worldLevel { get; private set; }

    public int WorldLevelAddExp => Role.IntOf(ObjPropDefine.WorldLevelAddExp, 0);

    public int WorldLevelTotalExp => Role.IntOf(ObjPropDefine.WorldLevelTotalExp, 0);

    public Listeners<WorldLevel> Changed { get; } = new();

    public override void OnEnter()
    {
        Observe(ObjPropDefine.WorldLevelAddExp, () => Changed.Raise(this));
        Observe(ObjPropDefine.WorldLevelTotalExp, () => Changed.Raise(this));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL, WorldLevelCallBack);
    }

    public override void OnReady() => Request();

    public static void Request() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, WorldLevelC2SMsg.WLM_C2S_QUERY_ADD_EXP_DATA);

    private void WorldLevelCallBack(MessageValues message)
    {
        // Each Int call reads the next value: first the kind of message, then the level. For other
        // kinds the level stays, but listeners are still told.
        if (message.Int() == (int)WorldLevelS2CMsg.WLM_S2C_REV_ADD_EXP_DATA)
            worldLevel = message.Int();
        Changed.Raise(this);
    }
}
