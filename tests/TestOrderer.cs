using System.Linq;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Orrin.Tests;

/// <summary>
/// Runs tests in an order that is always the same, so that failures can be repeated; without it, the runner shuffles the classes. With
/// ORRIN_PART=2/8, every eighth test runs, starting with the second, so that eight processes can share them. ORRIN_TESTS=reversed
/// reverses the order of the classes, to find tests that depend on earlier ones.
/// </summary>
public sealed class TestOrderer : ITestCollectionOrderer, ITestCaseOrderer
{
    private static readonly int[] s_part = [.. (Environment.GetEnvironmentVariable("ORRIN_PART") ?? "1/1").Split('/').Select(int.Parse)];

    // Counts the tests of all classes.
    private static int s_count;

    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections)
    {
        var byName = testCollections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);
        return Environment.GetEnvironmentVariable("ORRIN_TESTS") == "reversed" ? byName.Reverse() : byName;
    }

    public IEnumerable<T> OrderTestCases<T>(IEnumerable<T> testCases) where T : ITestCase =>
        [.. testCases
            .OrderBy(static test => test.UniqueID, StringComparer.Ordinal)
            .Where(static _ => s_count++ % s_part[1] == s_part[0] - 1)];
}
