/*
 * Sends calls for help from the server and follows them through scene changes, each of which
 * replaces the role. Calls by friends land in the role's HelpCalls, those made with an item in the
 * static list of Bounties. The tests check which calls are carried over, removed, ignored or
 * expired.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Role;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Social;

public sealed class HelpCallTests : RoleFixture
{
    /// <summary>
    /// Looked up on each use, because a stored object would belong to the role before the scene
    /// change.
    /// </summary>
    private static HelpCalls Calls => Role.Get<HelpCalls>();

    [Fact]
    public void CallsAreKeptInTheNextSceneUntilThePlayerHasArrived()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 30));
        int here = GameSceneManager.sceneID;
        Call("Quill", here + 1);
        Call("Odo Marsh", here);
        Assert.Equal(2, Calls.GetHelperInfo().Count);

        ChangeScene();
        Assert.Equal(["Quill", "Odo Marsh"], Calls.GetHelperInfo().ConvertAll(static caller => caller.name));

        // A call from another scene can be followed again. A call from this scene is removed.
        foreach (HelperData caller in Calls.GetHelperInfo().ToArray())
            Calls.GoTo(caller);
        Assert.Equal("Quill", Assert.Single(Calls.GetHelperInfo()).name);

        // Set on the current role's object but checked after a scene change: the choice must carry
        // over, so the new call is dropped while the older one stays.
        Calls.ShowHelpTip = false;
        ChangeScene();
        Call("Sera Wren", here);
        Assert.Equal("Quill", Assert.Single(Calls.GetHelperInfo()).name);
    }

    [Fact]
    public void CallsWithARocketExpire()
    {
        Call("Quill", 12, CallTypeDefine.CALL_TYPE_ITEM);
        ChangeScene();
        Assert.Equal("Quill", Assert.Single(Bounties.wantedHelpList).name);
        TimerManager.Update(1e6);
        Assert.Empty(Bounties.wantedHelpList);
    }

    private void ChangeScene()
    {
        // The client is in the new scene once its role is a different object, so the old one is
        // kept for comparison.
        var before = Role;
        ChangePlayer(static player => player.GoTo(player.World.Scene(player.Scene!.Number == 12 ? 11 : 12)!));
        WaitUntil(() => Role != before);
    }

    private void Call(string caller, int scene, CallTypeDefine type = CallTypeDefine.CALL_TYPE_FRIEND) =>
        ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, caller, 1, 1, 30, scene, type, (long)caller.Length));
}
