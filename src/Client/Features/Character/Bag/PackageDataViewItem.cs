namespace Orrin.Client.Features.Character;

/// <summary>The size of a bag.</summary>
public sealed class PackageDataViewItem(BagView bag)
{
    /// <summary>How many places there are; -1 before the bag is there.</summary>
    public int mCapactity { get; internal set; } = -1;

    /// <summary>How many of them, the last ones, are still to be unlocked.</summary>
    public int mLockedGrid { get; internal set; }

    public int Unlocked => mCapactity - mLockedGrid;

    public int FreePackBoxCount => Unlocked - bag.mPackItems.Count;
}
