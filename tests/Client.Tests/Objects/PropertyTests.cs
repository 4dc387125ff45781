using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.Tests.Objects;

public sealed class PropertyTests : IDisposable
{
    private readonly PeopledGround _ground = new();
    private readonly List<string> _faults = [];

    public PropertyTests() => Faults.Reported += _faults.Add;

    public void Dispose()
    {
        Faults.Reported -= _faults.Add;
        _ground.Dispose();
    }

    [Fact]
    public void AChangeReachesEverybodyInOrder()
    {
        var player = _ground.AddPlayer(("Level", 3));
        var heard = new List<string>();
        player.RegistPropChange("Level", _ => heard.Add($"own {player.mLevel}"));
        BindPropManager.BindProp(player, "Level", _ => heard.Add($"first {player.mLevel}"), FirstCall: false);
        BindPropManager.BindProp(player, "Level", _ => throw new InvalidOperationException("broken window"), FirstCall: false);
        BindPropManager.BindProp(player, "Level", _ => heard.Add($"last {player.mLevel}"), FirstCall: false);

        player.mDataObject!.SetPropInt("Level", 4);
        Assert.Equal(["own 3", "own 3", "last 4", "first 4"], heard);
        Assert.Contains("broken window", Assert.Single(_faults));
    }

    [Fact]
    public void WhoLeavesDuringACallIsNotCalled()
    {
        var player = _ground.AddPlayer(("Level", 3));
        var heard = new List<string>();
        BindCallBackDelelage early = _ => heard.Add("early"), middle = _ => heard.Add("middle");
        BindPropManager.BindProp(player, "Level", early, FirstCall: false);
        BindPropManager.BindProp(player, "Level", middle, FirstCall: false);
        BindPropManager.BindProp(player, "Level", _ => BindPropManager.UnBindProp(player, "Level", middle), FirstCall: false);

        player.mDataObject!.SetPropInt("Level", 4);
        Assert.Equal(["early"], heard);
        Assert.True(BindPropManager.UnBindProp(player, "Level", early));
        Assert.False(BindPropManager.UnBindProp(player, "Level", early));
    }

    [Theory]
    [InlineData(0, 100)]
    [InlineData(-5, 0)]
    [InlineData(70, 70)]
    public void SizeInPercent(int told, int taken) => Assert.Equal(taken, _ground.AddPlayer(("ScaleMode", told)).scale);

    [Fact]
    public void OnlyTheLivingCanBeAttacked()
    {
        var player = _ground.AddPlayer(("Dead", 0), ("CantBeAttack", 0));
        Assert.Equal([player], ObjectManager.CanBeAttackObjects);
        player.mDataObject!.SetPropInt("Dead", 1);
        Assert.Empty(ObjectManager.CanBeAttackObjects);
        player.mDataObject!.SetPropInt("Dead", 0);
        player.mDataObject!.SetPropInt("CantBeAttack", 2);
        Assert.Empty(ObjectManager.CanBeAttackObjects);
    }
}
