/*
 * Checks the motion of the two wheels through the pages' static calculations, so no window is
 * opened.
 */
using System.Linq;
using Orrin.Client.Features.Activities;

namespace Orrin.Client.Tests.Activities;

/// <summary>The lights and pointers of the wheels.</summary>
public sealed class WheelTests
{
    /// <summary>
    /// The rows fit award - start + 24 steps: 1 - 12 + 24 = 13. In the last row the 29 steps pass 3
    /// three times and 10 twice, which leaves 24.
    /// </summary>
    [Theory]
    [InlineData(5, 5, "", 24)] // the same prize again: two full turns
    [InlineData(6, 1, "", 29)]
    [InlineData(1, 12, "", 13)]
    [InlineData(6, 1, "3,10", 24)] // prizes that were taken are skipped
    public void TheLightStopsOnThePrize(int award, int start, string taken, int steps)
    {
        var path = RoulettePage.StepsTo(award, start, 12,
            taken.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse).ToHashSet());
        Assert.Equal((steps, award), (path.Count, path.Last()));
    }

    [Theory]
    [InlineData(9, 0.5, 0.025)]
    [InlineData(8, 0.5, 0.05)]
    [InlineData(1, 0.5, 0.225)]
    [InlineData(5, 0.1, 0.005)]
    public void TheLightSlowsDown(int remaining, double pace, double seconds) =>
        Assert.Equal(seconds, RoulettePage.IntervalAt(remaining, pace), 6);

    /// <summary>
    /// Twelve sectors are 30 degrees wide. Position 3 ends at 90 and keeps 5 degrees from both
    /// edges.
    /// </summary>
    [Theory]
    [InlineData(3, 65, 85)]
    [InlineData(12, 335, 355)]
    [InlineData(0, -5, 0)]
    public void ThePointerStopsWithinItsSector(int position, float min, float max)
    {
        // The lowest, middle and highest chance cover both ends of the range.
        foreach (float chance in (float[])[0, 0.5f, 1])
            Assert.InRange(WishPage.AngleOf(position, 12, chance), min, max);
    }
}
