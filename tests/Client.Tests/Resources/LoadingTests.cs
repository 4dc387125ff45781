/*
 * Tests asset loading from the request to the release, against the store that AssetFixture packs
 * from the samples below. Requests go to ResourceManager and are answered in the frames that
 * FinishLoading runs, and CacheObjects keeps an entry while an asset is in use. Bundles close some
 * frames after their last use, so a test calls CloseUnusedBundles before it looks at OpenBundles.
 */
using System.IO;
using System.Linq;
using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.Tests.Resources;

/// <summary>
/// A sample gives its name, its bundle and the assets it refers to. Three prefabs of the bundle "a"
/// refer to one in "shared", which shows whether a bundle stays open for the references of others.
/// </summary>
public sealed class LoadingTests() : AssetFixture(
    new("a/one.prefab", "a", "a/shared.prefab"),
    new("a/shared.prefab", "shared"),
    new("a/two.prefab", "a", "a/shared.prefab"),
    new("a/permanent.prefab", "a", "a/shared.prefab"), // stays loaded after its test, so only one test uses it
    new("a/text.bytes", "shared"),
    new("a/alone.prefab", "alone"),
    new("a/bad.prefab", "bad"))
{
    [Fact]
    public void LoadsAssetsWithTheirReferencesInAnyLetterCase()
    {
        var one = (Node)Load("A\\One.prefab")!;
        var shared = (Node)one.GetComponent<Pointer>()!.Targets![0];
        Assert.Equal("shared", shared.Name);
        // Another spelling must lead to the same cached object; a second copy would fail here.
        Assert.Same(one, Load("a/one.PREFAB"));
        Assert.Same(shared, ((Node)Load("a/two.prefab")!).GetComponent<Pointer>()!.Targets![0]);
    }

    [Fact]
    public void SimultaneousRequestsAreAnsweredInOrderAndCountedEach()
    {
        var answers = new List<int>();
        for (int i = 0; i < 3; i++)
        {
            // The receivers run after the loop, when i is 3 for all of them, so each needs its own
            // copy.
            int number = i;
            ResourceManager.LoadAsset("a/one.prefab", args =>
            {
                answers.Add(number);
                // An exception in one receiver must not cost the later ones their answers.
                if (number == 0)
                    throw new InvalidOperationException("the first receiver fails");
                Assert.NotNull(args[0]);
            }, LoadedWeight.Low);
        }

        // No receiver runs within LoadAsset itself, only in a later frame.
        Assert.Empty(answers);
        FinishLoading();
        Assert.Equal([0, 1, 2], answers);

        object one = CacheObjects.GetObjectCacheInfo("a/one.prefab")!.o!;
        // Three requests count as three uses, even that of the receiver that threw. Two releases
        // leave one use, and the third removes the entry.
        ResourceManager.UnloadAsset(one);
        ResourceManager.UnloadAsset(one);
        Assert.NotNull(CacheObjects.GetObjectCacheInfo("a/one.prefab"));
        ResourceManager.UnloadAsset(one);
        Assert.Null(CacheObjects.GetObjectCacheInfo("a/one.prefab"));
        CloseUnusedBundles();
        Assert.Empty(OpenBundles());
    }

    /// <summary>Releasing an asset once too often, or one that isn't counted, doesn't close the bundle for others.</summary>
    [Fact]
    public void BundlesStayOpenWhileUsed()
    {
        object one = Load("a/one.prefab")!, two = Load("a/two.prefab")!;
        CloseUnusedBundles();
        // The bundle "a" may close while its two prefabs are in use, but "shared" must stay open
        // for their references.
        Assert.Equal(["shared"], OpenBundles());

        ResourceManager.UnloadAsset(Load("a/text.bytes"));
        ResourceManager.UnloadAsset(one);
        // This release is one too many. If it were passed on to "shared", it would use up the
        // share of the second prefab and close the bundle.
        ResourceManager.UnloadAsset(one);
        CloseUnusedBundles();
        Assert.Equal(["shared"], OpenBundles());

        ResourceManager.UnloadAsset(two);
        CloseUnusedBundles();
        Assert.Empty(OpenBundles());
    }

    [Fact]
    public void AssetsOfDamagedAndMissingBundlesAreNull()
    {
        // Done before the first request, so that no bundle has been opened yet. The first pack run
        // gives the bundles version 1.
        File.WriteAllText(Path.Combine(Bundles, "shared.1"), "no zip file");
        File.Delete(Path.Combine(Bundles, "bad.1"));
        var answers = new List<object?>();
        foreach (string name in new[] { "a/one.prefab", "a/one.prefab", "a/text.bytes", "a/bad.prefab",
            "a/unknown.prefab", "a/alone.prefab" })
            ResourceManager.LoadAsset(name, args => answers.Add(args[0] ?? args[1]), LoadedWeight.Low);
        FinishLoading();
        // The bundle of "a/one.prefab" is intact, but the damaged one holds its reference, so it
        // fails too. Only "alone" arrives as a node, and its name is turned back into a path for
        // the comparison.
        Assert.Equal(["a/alone.prefab", "a/bad.prefab", "a/one.prefab", "a/one.prefab", "a/text.bytes", "a/unknown.prefab"],
            answers.Select(answer => answer is Node node ? $"a/{node.Name}.prefab" : answer).Order());
        CloseUnusedBundles();
        Assert.Empty(OpenBundles());
        // Asking again must fail again, not return a prefab without its reference.
        Assert.Null(Load("a/one.prefab"));
    }

    [Fact]
    public void DestroyedInstancesReleaseTheirAsset()
    {
        var window = new Node("window");
        // The instance sits two levels below the window, so destroying the window has to release
        // the assets of everything beneath it.
        CacheObjects.Instantiate(Load("a/alone.prefab"))!.SetParent(new Node("inner", window));
        Assert.NotNull(CacheObjects.GetObjectCacheInfo("a/alone.prefab"));
        CacheObjects.DestoryObject(window);
        Assert.Null(CacheObjects.GetObjectCacheInfo("a/alone.prefab"));
    }

    [Fact]
    public void ModelsUseTheNamedPool()
    {
        // Starts as a node, so that the null below proves that the receiver was called.
        Node? plain = null, pooled = null, missing = new("x");
        ResourceManager.LoadMod("a/alone.prefab", LoadedWeight.High, true, "Key", (model, args) => (plain, _) = (model, args), "mine");
        ResourceManager.LoadMod("a/alone.prefab", LoadedWeight.High, true, "", (model, _) => pooled = model);
        ResourceManager.LoadMod("a/none.prefab", LoadedWeight.High, true, "", (model, _) => missing = model);
        FinishLoading();
        Assert.Null(missing);
        // The model with a key is counted in the pool "Key", the one without in the dynamic pool,
        // and the failed one in neither.
        Assert.Equal((1, 1), (PoolManagerUtils.GetSize("Key"), PoolManagerUtils.dynamicUnitPool.Count));

        ResourceManager.DestroyModel(plain, true, "Key");
        Assert.Same(plain, PoolManagerUtils.PopPrefab("Key"));
        PoolManagerUtils.ClearDynamicUnitPool();
        // Uses the operator because a destroyed node equals null although the variable still
        // refers to an object, which Assert.Null would see.
        Assert.True(pooled == null);

        PoolManagerUtils.DestoryPools("Key");
        World.Step(0.02);
        var template = (Node)Load("a/alone.prefab")!;
        Assert.Equal(("alone", true), (template.Name, template != null));
        // Destroys the cached object itself. The next load must notice that and return a live one.
        template!.DestroyNow();
        Assert.True((Node?)Load("a/alone.prefab") != null);
    }

    [Fact]
    public void ThePreloadEndsOnceEvenIfAssetsAreMissing()
    {
        // All but the last list are broken, empty or name missing assets. The last has text in
        // front, two roots and other letter case, and its assets must load all the same.
        string[] lists =
        [
            "", "no xml <", "<Other/>", "<CacheAsset/>", "<CacheAsset><Asset/></CacheAsset>",
            "<CacheAsset><Asset AssetName=\"a/gone\" Type=\"prefab\"/><Asset AssetName=\"a/gone\" Type=\"set\"/></CacheAsset>",
            "<?xml?>",
            "text<CacheAsset><Asset AssetName=\"A/Permanent\" Type=\"prefab\" Cache=\"True\"/></CacheAsset><CacheAsset><Asset AssetName=\"a/shared.prefab\" Type=\"set\" Cache=\"True\"/></CacheAsset>",
        ];
        object two = Load("a/two.prefab")!;
        foreach (string list in lists)
        {
            int endCount = 0;
            ResourceManagerEx.ParserCacheConfig(list, () => endCount++);
            FinishLoading();
            // A second round of frames gives a wrong second call the chance to be counted.
            FinishLoading();
            // The list is on both sides only so that a failure shows which one it was.
            Assert.Equal((list, 1), (list, endCount));
        }

        ResourceManager.UnloadAsset(two);
        // The asset listed with Cache="True" survives this, and the bundle of its reference stays
        // open with it.
        ResourceManager.Clear();
        CloseUnusedBundles();
        Assert.NotNull(CacheObjects.GetObjectCacheInfo("a/permanent.prefab"));
        Assert.Equal(["shared"], OpenBundles());
    }
}
