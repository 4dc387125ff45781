namespace Orrin.Client.Features.Character;

/// <summary>The size of a bag.</summary>
public sealed class PackageDataViewItem(BagView bag)
{
    /// <summary>The number of slots; -1 until the bag is known.</summary>
    public int mCapactity { get; internal set; } = -1;

    /// <summary>The number of slots, at the end, that are still locked.</summary>
    public int mLockedGrid { get; internal set; }

    public int Unlocked => mCapactity - mLockedGrid;

    public int FreePackBoxCount => Unlocked - bag.mPackItems.Count;
}
