namespace Orrin.Client.Movement.Views;

/// <summary>Moves a light with the rig of the main camera.</summary>
public sealed class LightFollowCamera : Component
{
    private Node? _cameraTrans;

    protected override void OnCreated() => _cameraTrans = World.FindByTag("MainCamera")?.Parent;

    protected override void OnFrame()
    {
        if (_cameraTrans != null)
            (Node.Position, Node.Rotation) = (_cameraTrans.Position, _cameraTrans.Rotation);
    }
}
