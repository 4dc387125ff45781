/*
 * Fails when the current culture writes 1.5 with anything but a point.
 */
namespace Orrin.Engine.Tests;

public class HouseTests
{
    [Fact]
    public void RunsOnInvariantCulture() => Assert.Equal("1.5", 1.5.ToString());
}
