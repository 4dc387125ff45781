/*
 * Sends mount messages to the game as if they came from the server, and checks what the role's
 * Mounts makes of them. The constructor loads the templates before it enters the role, and Receive
 * packs its values into one custom message and hands it straight to the game's core.
 */
using Orrin.Client.Features;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Movement;

public sealed class MountTests : PanelFixture
{
    private readonly Mounts _mounts;

    public MountTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        _mounts = SampleRole.Enter().Get<Mounts>();
    }

    /// <summary>
    /// Each skin takes three values, and one that ends in 0 is what GetNoActiveSkin finds. A
    /// message that starts with 6 leaves the list alone. The last one announces a million skins but
    /// holds one, so reading must stop where the values do.
    /// </summary>
    [Fact]
    public void ANewListOfSkinsReplacesTheOldOne()
    {
        Receive(1, 0, 2, "MountSkin001", 0, 1, "MountSkin002", 1, 0);
        Assert.Equal(("MountSkin002", true), (_mounts.GetNoActiveSkin()?.id, _mounts.CanHaveNewSkin()));
        Assert.False(_mounts.CanHaveUnLockMountSkin("MountSkin002"));

        Receive(6, 0, 0);
        Assert.Equal(2, _mounts.mountSkinItemDatas.Count);

        Receive(1, 0, 1_000_000, "MountSkin001", 0, 1);
        Assert.Equal(["MountSkin001"], _mounts.mountSkinItemDatas.Keys);
        Assert.Equal((null, false), (_mounts.GetNoActiveSkin(), _mounts.CanHaveNewSkin()));
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    private static void Receive(params object[] values)
    {
        var args = new ValueList();
        for (int i = 0; i < values.Length; i++)
            GameCommand.AddObjectArgs(ref args, ref values[i]);
        ((GameCore)Instance.Get<Game>()!.GetCore()).OnMessage(
            (int)EmNetId.EM_NET_MAIN, (int)GlobalServerMsg.SERVER_CUSTOM,
            new MessageServerCustom { Cmd = CallbackDefine.SERVER_CUSTOMMSG_RIDE, Args = args });
    }
}
