namespace Orrin.Client.Combat;

public partial class ModelFrameEvent
{
    /// <summary>Lets the model stand as outside a fight.</summary>
    public void RebackToIdleState() => Unbuilt.Here();
}
