using System.Linq;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Orrin.Tests;

/// <summary>
/// ORRIN_PART=2/8 runs every eighth test, beginning with the second, so that eight processes run them all at once. The order is always the
/// same, which lets a failure be repeated: left alone, the runner shuffles the classes. ORRIN_TESTS=reversed shows who
/// relies on those before him.
/// </summary>
public sealed class InParts : ITestCollectionOrderer, ITestCaseOrderer
{
    private static readonly int[] s_part = [.. (Environment.GetEnvironmentVariable("ORRIN_PART") ?? "1/1").Split('/').Select(int.Parse)];

    // Goes on from class to class.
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
