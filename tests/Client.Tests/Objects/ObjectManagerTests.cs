/*
 * Checks which objects ObjectManager creates and finds, how an NPC's script and table row decide
 * its kind, and which players get a detailed model. PopulatedScene adds the objects as a server
 * would, and _npcs supplies the rows that their Config names. No model is shown here, so the
 * results come from the objects' data alone.
 */
using Orrin.Client.Objects;
using Orrin.Client.Tests.Util;
using Orrin.Client.Units;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Objects;

public sealed class ObjectManagerTests : IDisposable
{
    private readonly PopulatedScene _ground = new();

    private readonly TestTable<NpcClientData> _npcs = new(
        new NpcClientTpl { ID = "fox", Script = "PetNpc", Resource = "Prefabs/Npc/fox" },
        new NpcClientTpl { ID = "digger", Script = "BattleNpc", NpcType = 260 },
        new NpcClientTpl { ID = "dancer", Script = "BattleNpc", NpcType = 257 },
        new NpcClientTpl { ID = "statue", Script = "FunctionNpc", NpcType = 257 });

    public void Dispose()
    {
        _ground.Dispose();
        _npcs.Dispose();
    }

    [Fact]
    public void CreatesOnlyPlayersAndNpcs()
    {
        Assert.Null(_ground.Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_ITEM));
        Assert.Null(_ground.Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, ("Config", ""), ("Script", "PetNpc")));
        // A Config without a row still gives an object that can be found by its ID, but not one
        // that CObjAsCNpc accepts. An empty Config gives no object at all.
        var unknown = _ground.AddNpc("PetNpc", "unknown");
        Assert.Null(CNpcObject.CObjAsCNpc(unknown));
        Assert.Same(unknown, ObjectManager.FindObjectByName(unknown.miCreateID));
    }

    [Fact]
    public void AnOwnModelDoesNotChangeTheTable()
    {
        // The white fox comes first, so a path written into the shared row would show up in the
        // red one.
        var white = _ground.AddNpc("PetNpc", "fox", ("Resource", "whitefox"));
        var red = _ground.AddNpc("PetNpc", "fox");
        Assert.Equal(("Prefabs/Role/whitefox", "Prefabs/Npc/fox"), (white.mNpcInfo!.Resource, red.mNpcInfo!.Resource));
    }

    /// <summary>
    /// The digger and the dancer share a script, the dancer and the statue a type. Showing the
    /// street takes both BattleNpc and 257, while bCheckShowStreet goes by the type.
    /// </summary>
    [Theory]
    [InlineData("digger", "BattleNpc", true, true, false, false)]
    [InlineData("dancer", "BattleNpc", false, false, true, true)]
    [InlineData("statue", "FunctionNpc", false, false, false, true)]
    public void KindsDependOnScriptAndType(string config, string script, bool isWorker, bool isKidnapper, bool showsStreet,
        bool hasStreetType)
    {
        var npc = _ground.AddNpc(script, config);
        Assert.Equal(
            (isWorker, isKidnapper, showsStreet, hasStreetType),
            (CNpcObject.bWorkNpc(npc), CNpcObject.bKidnapperNpc(npc), CNpcObject.bShowStreetNpc(npc), CNpcObject.bCheckShowStreet(npc)));
        // A removed NPC no longer counts, even if its type is 257.
        npc.OnRemoveObject();
        Assert.False(CNpcObject.bCheckShowStreet(npc));
    }

    [Fact]
    public void OnlyTheFirstPlayersGetDetailedModels()
    {
        var (first, second) = (_ground.AddPlayer(), _ground.AddPlayer());
        // The limit is static, so it is put back in the finally block, or later tests would run
        // with a limit of 1.
        int previousMax = ObjectManager.maxHDPlayerNum;
        ObjectManager.maxHDPlayerNum = 1;
        try
        {
            Assert.True(ObjectManager.AddPlayerNum(first));
            // False means that the player was already counted. The second player is over the limit
            // of 1 but is still accepted, with the LD model.
            Assert.False(ObjectManager.AddPlayerNum(first));
            Assert.True(ObjectManager.AddPlayerNum(second));
            Assert.Equal((FBXType.HD, FBXType.LD), (first.mDynamicUnit!.fbxType, second.mDynamicUnit!.fbxType));

            // A place among the detailed models is freed even if the model has never loaded.
            first.OnDestroyFBX();
            second.OnDestroyFBX();
            Assert.True(ObjectManager.AddPlayerNum(second));
            Assert.Equal(FBXType.HD, second.mDynamicUnit!.fbxType);
        }
        finally
        {
            ObjectManager.maxHDPlayerNum = previousMax;
        }
    }
}
