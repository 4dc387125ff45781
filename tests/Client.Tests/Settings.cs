using System.Linq;
using Orrin.Client.Tests;
using Xunit.Abstractions;

// The log, the texts and the clock are the process's, so test classes take turns, always in the same order.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestCollectionOrderer("Orrin.Client.Tests." + nameof(ByName), "Orrin.Client.Tests")]

namespace Orrin.Client.Tests;

/// <summary>Lets a failure be repeated: left alone, the runner shuffles the classes each time.</summary>
public sealed class ByName : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections) =>
        testCollections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);
}
