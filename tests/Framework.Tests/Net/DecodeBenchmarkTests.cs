/*
 * Runs the decode benchmark for 200 milliseconds and requires that messages were decoded with
 * practically no allocation.
 */
using Orrin.Framework.Net;

namespace Orrin.Framework.Tests.Net;

public class DecodeBenchmarkTests
{
    [Fact]
    public void PropertyMessagesAllocateNothing()
    {
        DecodeBenchmark.Result result = DecodeBenchmark.Run(TimeSpan.FromMilliseconds(200));
        Assert.True(result.Decoded > 0);
        Assert.InRange(result.AllocatedBytes, 0, 0.5);
    }
}
