/*
 * Keeps the world level that the server sends, reads the two experience values from the role's
 * properties, and raises Changed for news of either kind.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Growth;

/// <summary>The level of the strongest players, with which the others gain experience faster.</summary>
public sealed class WorldLevel : RoleFeature
{
    /// <summary>As the server told it last; 0 before.</summary>
    public int worldLevel { get; private set; }

    public int WorldLevelAddExp => Role.IntOf(ObjPropDefine.WorldLevelAddExp, 0);

    public int WorldLevelTotalExp => Role.IntOf(ObjPropDefine.WorldLevelTotalExp, 0);

    public Listeners<WorldLevel> Changed { get; } = new();

    public override void OnEnter()
    {
        Follow(ObjPropDefine.WorldLevelAddExp, () => Changed.Raise(this));
        Follow(ObjPropDefine.WorldLevelTotalExp, () => Changed.Raise(this));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL, WorldLevelCallBack);
    }

    public override void OnReady() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, 0);

    /// <summary>
    /// The first value is a code, and a level follows only after 0: the values 0, 57 set worldLevel
    /// to 57. After another code the old level stays, but the listeners are called all the same.
    /// </summary>
    private void WorldLevelCallBack(MessageValues read)
    {
        if (read.Int() == 0)
            worldLevel = read.Int();
        Changed.Raise(this);
    }
}
