/*
 * Checks how a property sent by the server reaches listeners and derived values such as the scale
 * or the list of attackable objects. Errors thrown by listeners arrive through Faults.Reported,
 * which the class collects in _faults.
 */
using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.Tests.Objects;

public sealed class PropertyTests : IDisposable
{
    private readonly PopulatedScene _ground = new();
    private readonly List<string> _faults = [];

    public PropertyTests() => Faults.Reported += _faults.Add;

    public void Dispose()
    {
        // The event is static and would otherwise keep this list and fill it during other tests.
        Faults.Reported -= _faults.Add;
        _ground.Dispose();
    }

    [Fact]
    public void ListenersAreCalledInOrderDespiteErrors()
    {
        var player = _ground.AddPlayer(("Level", 3));
        var calls = new List<string>();
        // Reads mLevel inside the call, to show that the new value 4 is already in place.
        player.Changes("Level").Add(_ => calls.Add($"first {player.mLevel}"));
        player.Changes("Level").Add(_ => throw new InvalidOperationException("broken window"));
        player.Changes("Level").Add(_ => calls.Add($"last {player.mLevel}"));

        player.mDataObject!.SetPropInt("Level", 4);
        Assert.Equal(["first 4", "last 4"], calls);
        Assert.Contains("broken window", Assert.Single(_faults));
    }

    /// <summary>
    /// Zero stands for the normal size of 100, and negative values become 0.
    /// </summary>
    [Theory]
    [InlineData(0, 100)]
    [InlineData(-5, 0)]
    [InlineData(70, 70)]
    public void ReadsTheScaleInPercent(int sent, int expected) => Assert.Equal(expected, _ground.AddPlayer(("ScaleMode", sent)).scale);

    [Fact]
    public void OnlyLivingPlayersCanBeAttacked()
    {
        var player = _ground.AddPlayer(("Dead", 0), ("CantBeAttack", 0));
        Assert.Equal([player], ObjectManager.CanBeAttackObjects);
        player.mDataObject!.SetPropInt("Dead", 1);
        Assert.Empty(ObjectManager.CanBeAttackObjects);
        // Revived first, so that CantBeAttack alone keeps the player off the list.
        player.mDataObject!.SetPropInt("Dead", 0);
        player.mDataObject!.SetPropInt("CantBeAttack", 2);
        Assert.Empty(ObjectManager.CanBeAttackObjects);
    }
}
