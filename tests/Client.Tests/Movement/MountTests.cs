using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Movement;

public sealed class MountTests : PanelFixture
{
    private readonly CRoleObject _role;

    public MountTests()
    {
        TemplateManager.Init(null);
        Settle();
        _role = SampleRole.Enter();
    }

    [Fact]
    public void EachListOfSkinsReplacesTheLast()
    {
        Reply(1, 0, 2, "MountSkin001", 0, 1, "MountSkin002", 1, 0);
        Assert.Equal(("MountSkin002", true), (_role.GetNoActiveSkin()?.id, _role.CanHaveNewSkin()));
        Assert.False(_role.CanHaveUnLockMountSkin("MountSkin002"));

        Reply(6, 0, 0);
        Assert.Equal(2, _role.mountSkinItemDatas.Count);

        Reply(1, 0, 1_000_000, "MountSkin001", 0, 1);
        Assert.Equal(["MountSkin001"], _role.mountSkinItemDatas.Keys);
        Assert.Equal((null, false), (_role.GetNoActiveSkin(), _role.CanHaveNewSkin()));
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    private static void Reply(params object[] values)
    {
        var args = new ValueList();
        for (int i = 0; i < values.Length; i++)
            GameCommand.AddObjectArgs(ref args, ref values[i]);
        MessageHandler.OnMsgMount(421, args, null);
    }
}
