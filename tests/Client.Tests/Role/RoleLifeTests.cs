using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Ui;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Role;

/// <summary>A role in a world without a scene, from its arrival to its leave.</summary>
public sealed class RoleLifeTests : PanelFixture
{
    private readonly CRoleObject _role;
    private int _readies;

    public RoleLifeTests()
    {
        GameSceneManager.Initialize();
        ObjectID id = default;
        id.Set(1, 7);
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        core.OnEntryScene(id, 0, null);
        IGameSceneObject data = core.OnAddObject(id, new OuterPost(), new OuterDest(), 0, new LoadArchive())!;
        data.SetPropWideStr("Name", "Wei");
        _role = new CRoleObject { mDataObject = data, mstrIdent = id.ToString() };
        data.SetDataListener(_role);
        ObjectManager.mRole = _role;
        CRoleObject.OnRoleReadyCallBack = _ => _readies++;
        _role.on_add_object();

        // Scenes of other tests may have ended half-way.
        typeof(GameSceneManager).GetProperty(nameof(GameSceneManager.mbSceneLoaded))!.SetValue(null, true);
    }

    [Fact]
    public void BecomesReadyOnceWhenItsModelIsThere()
    {
        _role.CheckClientIsReady();
        Settle();
        Assert.Equal(0, _readies);

        _role.bRoleResReady = true;
        _role.CheckClientIsReady();
        _role.CheckClientIsReady();
        Settle();
        _role.CheckClientIsReady();
        Settle();
        Assert.Equal((1, true), (_readies, _role.IsRoleReady));
        Leave();
    }

    [Fact]
    public void NeverBecomesReadyAfterItHasLeft()
    {
        _role.bRoleResReady = true;
        _role.CheckClientIsReady();
        Leave();
        Settle();
        _role.CheckClientIsReady();
        Settle();
        Assert.Equal((0, false), (_readies, _role.IsRoleReady));
    }

    private void Leave()
    {
        _role.OnRemoveObjectBefore(true);
        _role.OnRemoveObject();
        ObjectManager.mRole = null;
        GameSceneManager.Release();
    }
}
