using Orrin.Engine.Animation;
using Orrin.Framework;

namespace Orrin.Client.Login;

/// <summary>Hears what the movements of a role in the login's scene ask for.</summary>
public sealed class CreateRoleFrameEvent : Component
{
    public int career { get; set; }

    [NotStored]
    public LoginStageParams? loginStageParams { get; set; }

    [LiveResult]
    private static LoginStageLoader? Stage => Instance.Get<LoginStageLoader>().OrNull();

    public void AddMouseSpin() => Stage?.AddSpinMouse();

    public void ToGreen() => Stage?.ToGreen();

    public void ShakeCamera() => Stage?.ShakeMainCamera();

    public void SlowDown(ClipEvent wanted) => World.Clock.Scale = wanted.Float;

    public void SlowRevert() => World.Clock.Scale = 1;

    protected override void OnDestroyed() => SlowRevert();
}
