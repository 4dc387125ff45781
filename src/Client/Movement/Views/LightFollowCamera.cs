namespace Orrin.Client.Movement.Views;

/// <summary>Takes a light along with what carries the main camera.</summary>
public sealed class LightFollowCamera : Component
{
    private Node? cameraTrans;

    protected override void OnCreated() => cameraTrans = World.FindByTag("MainCamera")?.Parent;

    protected override void OnFrame()
    {
        if (cameraTrans != null)
            (Node.Position, Node.Rotation) = (cameraTrans.Position, cameraTrans.Rotation);
    }
}
