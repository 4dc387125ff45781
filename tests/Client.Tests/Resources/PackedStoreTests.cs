/*
 * Starts the client on the store of the build and checks that TemplateManager ends up with exactly
 * the tables that TableSource lists, apart from those for texts.
 */
using System.Diagnostics;
using System.Linq;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Data.Tables;
using Orrin.Engine;

namespace Orrin.Client.Tests.Resources;

/// <summary>The store that the build has packed, as the game opens it.</summary>
public sealed class PackedStoreTests
{
    [Fact]
    public void EveryTableLoadsAtStart()
    {
        var world = new World();
        Config.mstrLocalRootPath = "none";
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();

        bool isDone = false;
        TemplateManager.Init(() => isDone = true);
        var clock = Stopwatch.StartNew();
        // Loading needs real time as well as frames, hence the short sleep. If it takes over 20
        // seconds the loop gives up, and the comparison below decides.
        while (!isDone && clock.Elapsed.TotalSeconds < 20)
        {
            world.Step(0.02);
            Thread.Sleep(1);
        }

        // Both sides are sorted, because the order of dictionary keys isn't defined.
        Assert.Equal(TableSource.Assets.Keys.Where(type => !type.IsAssignableTo(typeof(TextData))).Select(type => type.Name).Order(),
            TemplateManager.TemplateDataDic.Keys.Select(type => type.Name).Order());
    }
}
