namespace Orrin.Client.Objects;

public partial class CGameObject
{
    // Counters of requests for its model. The answer to an earlier request is dropped.
    internal int bodyRequests;
    internal int dressRequests;
    internal int mountRequests;
    internal int markRequests;

    /// <summary>Called when it has been dressed.</summary>
    internal Action? onDressed;
}
