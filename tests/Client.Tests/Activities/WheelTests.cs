using System.Linq;
using Orrin.Client.Features.Activities;

namespace Orrin.Client.Tests.Activities;

/// <summary>Where lights and pointers of the wheels come to rest.</summary>
public sealed class WheelTests
{
    [Theory]
    [InlineData(5, 5, "", 24)] // won again where the light stands: two full turns
    [InlineData(6, 1, "", 29)]
    [InlineData(1, 12, "", 13)]
    [InlineData(6, 1, "3,10", 24)] // what is gone takes its steps, but no light
    public void TheLightStopsOnThePrize(int award, int last, string gone, int steps)
    {
        var way = RoulettePage.StepsTo(award, last, 12,
            gone.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse).ToHashSet());
        Assert.Equal((steps, award), (way.Count, way.Last()));
    }

    [Theory]
    [InlineData(9, 0.5, 0.025)]
    [InlineData(8, 0.5, 0.05)]
    [InlineData(1, 0.5, 0.225)]
    [InlineData(5, 0.1, 0.005)]
    public void TheLightSlowsDown(int left, double pace, double seconds) => Assert.Equal(seconds, RoulettePage.IntervalAt(left, pace), 6);

    [Theory]
    [InlineData(3, 65, 85)]
    [InlineData(12, 335, 355)]
    [InlineData(0, -5, 0)]
    public void ThePointerStaysWithinItsPlace(int place, float least, float most)
    {
        foreach (float chance in (float[])[0, 0.5f, 1])
            Assert.InRange(WishPage.AngleOf(place, 12, chance), least, most);
    }
}
