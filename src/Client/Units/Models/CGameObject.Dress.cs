namespace Orrin.Client.Objects;

public partial class CGameObject
{
    /// <summary>Counts how often it was dressed. What arrives for an earlier time comes too late.</summary>
    internal int dressings;

    /// <summary>Waits until it is dressed.</summary>
    internal Action? onDressed;
}
