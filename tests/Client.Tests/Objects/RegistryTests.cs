/*
 * Covers the registry of objects: what ObjectManager makes from the server's data, how NPCs are
 * sorted into kinds, and how places for detailed models are given out and returned. Each test adds
 * its objects through PopulatedScene, with NPC rows from _npcs. The models are never shown, so a
 * unit's fbxType tells which model it would get.
 */
using Orrin.Client.Objects;
using Orrin.Client.Tests.Util;
using Orrin.Client.Units;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Objects;

public sealed class RegistryTests : IDisposable
{
    private readonly PopulatedScene _ground = new();

    /// <summary>
    /// Two rows share the script BattleNpc and two the type 257, so a check that looks at one of
    /// them alone gives a wrong result for some row.
    /// </summary>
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
    public void MakesPlayersAndNpcsAlone()
    {
        // An item gives null, and so does an NPC whose Config is empty.
        Assert.Null(_ground.Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_ITEM));
        Assert.Null(_ground.Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, ("Config", ""), ("Script", "PetNpc")));
        var stranger = _ground.AddNpc("PetNpc", "unknown");
        // The stranger's Config has no row, so it doesn't pass as an NPC with data, yet it stays
        // registered under its ID.
        Assert.Null(CNpcObject.CObjAsCNpc(stranger));
        Assert.Same(stranger, ObjectManager.FindObjectByName(stranger.miCreateID));
    }

    [Fact]
    public void AModelOfItsOwnLeavesTheTableAsItIs()
    {
        // The bare name becomes a path below Prefabs/Role for this fox alone. The next one must
        // still read the row's own path.
        var white = _ground.AddNpc("PetNpc", "fox", ("Resource", "whitefox"));
        var red = _ground.AddNpc("PetNpc", "fox");
        Assert.Equal(("Prefabs/Role/whitefox", "Prefabs/Npc/fox"), (white.mNpcInfo!.Resource, red.mNpcInfo!.Resource));
    }

    [Theory]
    [InlineData("digger", "BattleNpc", true, true, false, false)]
    [InlineData("dancer", "BattleNpc", false, false, true, true)]
    [InlineData("statue", "FunctionNpc", false, false, false, true)]
    public void KindsByScriptAndType(string config, string script, bool works, bool kidnaps, bool showsStreet, bool isOfThatType)
    {
        var npc = _ground.AddNpc(script, config);
        Assert.Equal(
            (works, kidnaps, showsStreet, isOfThatType),
            (CNpcObject.bWorkNpc(npc), CNpcObject.bKidnapperNpc(npc), CNpcObject.bShowStreetNpc(npc), CNpcObject.bCheckShowStreet(npc)));
        // For the dancer and the statue this turns a true answer into false, because the removal
        // overrides the type.
        npc.OnRemoveObject();
        Assert.False(CNpcObject.bCheckShowStreet(npc));
    }

    [Fact]
    public void GoodModelsAreForTheFirst()
    {
        var (first, second) = (_ground.AddPlayer(), _ground.AddPlayer());
        // Remembered because the limit is shared by all tests in the process.
        int most = ObjectManager.maxHDPlayerNum;
        ObjectManager.maxHDPlayerNum = 1;
        try
        {
            Assert.True(ObjectManager.AddPlayerNum(first));
            Assert.False(ObjectManager.AddPlayerNum(first));
            // With one place, the first player takes HD and the second falls back to LD. The
            // result is still true, as it tells whether the player was newly counted.
            Assert.True(ObjectManager.AddPlayerNum(second));
            Assert.Equal((FBXType.HD, FBXType.LD), (first.mDynamicUnit!.fbxType, second.mDynamicUnit!.fbxType));

            // His model never came: he gives his place back when the scene takes it.
            first.OnDestroyFBX();
            // The second player must leave too, since adding a counted player again returns false
            // and would not choose a new model type.
            second.OnDestroyFBX();
            Assert.True(ObjectManager.AddPlayerNum(second));
            Assert.Equal(FBXType.HD, second.mDynamicUnit!.fbxType);
        }
        finally
        {
            ObjectManager.maxHDPlayerNum = most;
        }
    }
}
