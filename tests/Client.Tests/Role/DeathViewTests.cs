/*
 * Sets the dead property on the server's player and watches the RampEffect on the main camera,
 * which counts as grey only while the component exists and is enabled. Turning grey is polled,
 * while the return of colour is asserted at once.
 */
using Orrin.Client.Presentation;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Role;

/// <summary>The grey world around a dead role.</summary>
public sealed class DeathViewTests : RoleFixture
{
    private bool IsGrey => MainCamera.Node.GetComponent<RampEffect>() is { Enabled: true };

    [Fact]
    public void TheWorldIsGreyUntilTheRoleIsRevivedOrTheSceneChanges()
    {
        MakeRoleReady();
        SetDead(true);
        WaitForGrey();
        SetDead(false);
        Assert.False(IsGrey);

        SetDead(true);
        WaitForGrey();
        // The role is still dead on the server here, so Clear has to take the grey away.
        DeadEffect.Clear();
        FinishLoading();
        Assert.False(IsGrey);
    }

    /// <summary>The effect is loaded asynchronously.</summary>
    private void WaitForGrey() => WaitUntil(() =>
    {
        World.Step(0.02);
        return IsGrey;
    });

    private void SetDead(bool isDead)
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropDead, isDead ? 1 : 0));
        FinishLoading();
    }
}
