/*
 * Forwards the events of a role's clip to the LoginStageLoader, if there is one, and changes the
 * speed of the world's clock itself.
 */
using Orrin.Engine.Animation;
using Orrin.Framework;

namespace Orrin.Client.Login;

/// <summary>Handles the clip events of a role in the login scene.</summary>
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

    public void SlowDown(ClipEvent clipEvent) => World.Clock.Scale = clipEvent.Float;

    public void SlowRevert() => World.Clock.Scale = 1;

    /// <summary>
    /// The clock outlives this role. One removed between SlowDown and SlowRevert would otherwise
    /// leave the whole world slow.
    /// </summary>
    protected override void OnDestroyed() => SlowRevert();
}
