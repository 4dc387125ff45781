using System.Linq;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Orrin.Tests;

/// <summary>ORRIN_PART=2/8 runs every eighth test of each class, so that eight processes run them all at once.</summary>
public sealed class InParts : ITestCaseOrderer
{
    private static readonly int[] s_part = [.. (Environment.GetEnvironmentVariable("ORRIN_PART") ?? "1/1").Split('/').Select(int.Parse)];

    public IEnumerable<T> OrderTestCases<T>(IEnumerable<T> testCases) where T : ITestCase => testCases
        .OrderBy(static test => test.UniqueID, StringComparer.Ordinal)
        .Where(static (test, index) => (index + test.TestMethod.TestClass.Class.Name.Sum(static letter => letter)) % s_part[1] == s_part[0] - 1);
}
