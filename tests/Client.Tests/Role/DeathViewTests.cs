using Orrin.Client.Presentation;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Role;

/// <summary>What the world looks like to a dead role.</summary>
public sealed class DeathViewTests : RoleFixture
{
    private bool IsGrey => MainCamera.Node.GetComponent<RampEffect>() is { Enabled: true };

    [Fact]
    public void TheWorldHasItsColoursBackWithLifeOrInTheNextScene()
    {
        MakeRoleReady();
        Die(true);
        AwaitGrey();
        Die(false);
        Assert.False(IsGrey);

        Die(true);
        AwaitGrey();
        DeadEffect.Clear();
        FinishLoading();
        Assert.False(IsGrey);
    }

    /// <summary>The colours are loaded beside the frames.</summary>
    private void AwaitGrey() => WaitUntil(() =>
    {
        World.Step(0.02);
        return IsGrey;
    });

    private void Die(bool isDead)
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropDead, isDead ? 1 : 0));
        FinishLoading();
    }
}
