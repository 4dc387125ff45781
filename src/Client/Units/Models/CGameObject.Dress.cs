namespace Orrin.Client.Objects;

public partial class CGameObject
{
    // Count what was ordered for it. What arrives for an earlier order comes too late.
    internal int bodyOrders;
    internal int dressOrders;
    internal int mountOrders;
    internal int markOrders;

    /// <summary>Waits until it is dressed.</summary>
    internal Action? onDressed;
}
