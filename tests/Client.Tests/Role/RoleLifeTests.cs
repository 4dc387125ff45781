/*
 * Drives a single role by hand, without a scene, to check when it reports itself ready and which
 * item of its bag it offers. The constructor adds an object to the game core, makes the role its
 * data listener and publishes it as ObjectManager.mRole. Tests then set bRoleResReady, call
 * CheckClientIsReady and let FinishLoading complete what is pending, while _readyCount counts the
 * callbacks. The scene manager and mRole are static, so each test also takes the role away through
 * Leave.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Role;

/// <summary>A role without a scene, from its arrival until it leaves.</summary>
public sealed class RoleLifeTests : PanelFixture
{
    private readonly GameCore _core = (GameCore)Instance.Get<Game>()!.GetCore();
    private readonly CRoleObject _role;
    private int _readyCount;

    public RoleLifeTests()
    {
        GameSceneManager.Initialize();
        ObjectID id = default;
        id.Set(1, 7);
        _core.OnEntryScene(id, 0, null);
        IGameSceneObject data = _core.OnAddObject(id, new OuterPost(), new OuterDest(), 0, new LoadArchive())!;
        data.SetPropWideStr("Name", "Wei");
        _role = new CRoleObject { mDataObject = data, mstrIdent = id.ToString() };
        // The role listens only from here on, so the name set above belongs to its initial data
        // and isn't a change it has to handle.
        data.SetDataListener(_role);
        ObjectManager.mRole = _role;
        CRoleObject.OnRoleReadyCallBack.Add(_ => _readyCount++);

        // Other tests may have left this false.
        GameSceneManager.mbSceneLoaded = true;
        _role.on_add_object();
    }

    [Fact]
    public void BecomesReadyOnceItsModelHasLoaded()
    {
        _role.CheckClientIsReady();
        FinishLoading();
        Assert.Equal(0, _readyCount);

        // Two checks before the load completes and one after it must still add up to a single
        // callback.
        _role.bRoleResReady = true;
        _role.CheckClientIsReady();
        _role.CheckClientIsReady();
        FinishLoading();
        _role.CheckClientIsReady();
        FinishLoading();
        Assert.Equal((1, true), (_readyCount, _role.IsRoleReady));
        Leave();
    }

    [Fact]
    public void NeverBecomesReadyAfterItHasLeft()
    {
        _role.bRoleResReady = true;
        _role.CheckClientIsReady();
        // The load that the check has started is still pending when the role leaves, so its late
        // completion must not make the role ready.
        Leave();
        FinishLoading();
        _role.CheckClientIsReady();
        FinishLoading();
        Assert.Equal((0, false), (_readyCount, _role.IsRoleReady));
    }

    [Fact]
    public void OffersTheBestEquipmentOfTheBag()
    {
        AuthoredTables.Register();
        (_role.mLevel, _role.job) = (1, 1);
        BecomeReady();
        _core.OnCreateView(DataViewRecordNameDefine.RoleEquipDataViewId, 10, 0, new LoadArchive());
        var bag = _role.Get<Bag>().GetPackageItemData();
        bag.on_create_view(_core.OnCreateView(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, 10, 0, new LoadArchive())!);

        foreach (int quality in (int[])[1, 3, 2])
            PutSpear(quality);
        // The spears got the indices 1, 2 and 3 with the qualities 1, 3 and 2, so the best is at
        // index 2. Once that one is removed, quality 2 at index 3 wins.
        Assert.Equal(2, OfferedIndex());

        bag.on_view_removeObject(_core.GetViewObject("17", "2")!, 2);
        Assert.Equal(3, OfferedIndex());
        Leave();

        int OfferedIndex() => bag.fastEquipDic[1].index;
        void PutSpear(int quality)
        {
            // Relies on the bag having taken in the previous spear: with one item in mPackItems,
            // the next index is 2.
            int index = bag.mPackItems.Count + 1;
            IGameViewObject spear = _core.OnViewObjectAdd(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, index, 0, new LoadArchive())!;
            spear.SetPropString("Config", "Equip1101001");
            spear.SetPropString("UniqueID", $"{index}");
            spear.SetPropInt("ColorLevel", quality);
            bag.on_view_addObject(spear, index);
        }
    }

    private void BecomeReady()
    {
        _role.bRoleResReady = true;
        _role.CheckClientIsReady();
        FinishLoading();
    }

    private void Leave()
    {
        _role.OnRemoveObjectBefore(true);
        _role.OnRemoveObject();
        ObjectManager.mRole = null;
        GameSceneManager.Release();
    }
}
