using Orrin.Client.Presentation;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Role;

/// <summary>What the world looks like to a dead role.</summary>
public sealed class DeathViewTests : ServedRole
{
    private bool IsGrey => MainCamera.Node.GetComponent<RampEffect>() is { Enabled: true };

    [Fact]
    public void TheWorldHasItsColoursBackWithLifeOrInTheNextScene()
    {
        BecomeReady();
        Die(true);
        Until(() => IsGrey);
        Die(false);
        Assert.False(IsGrey);

        Die(true);
        Until(() => IsGrey);
        DeadEffect.Clear();
        Settle();
        Assert.False(IsGrey);
    }

    private void Die(bool isDead)
    {
        Serve(player => player.Set(ObjPropDefine.PropDead, isDead ? 1 : 0));
        Settle();
    }
}
