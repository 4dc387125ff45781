using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Client.Tests;
using Orrin.Engine.Platform;
using Xunit.Abstractions;

// The log, the texts and the clock are the process's, so test classes take turns, always in the same order.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestCollectionOrderer("Orrin.Client.Tests." + nameof(ByName), "Orrin.Client.Tests")]

namespace Orrin.Client.Tests;

/// <summary>
/// Lets a failure be repeated: left alone, the runner shuffles the classes each time. ORRIN_TESTS=reversed shows who relies on those before him.
/// </summary>
public sealed class ByName : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections)
    {
        var byName = testCollections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);
        return Environment.GetEnvironmentVariable("ORRIN_TESTS") == "reversed" ? byName.Reverse() : byName;
    }
}

/// <summary>Each process of tests has a player's folder of its own, so that several can run at once.</summary>
internal static class OwnFolder
{
    [ModuleInitializer]
    internal static void Make()
    {
        string folder = Folders.UserData = Directory.CreateTempSubdirectory("orrin-tests").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
    }
}
