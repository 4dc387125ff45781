namespace Orrin.Client.Features.Character;

/// <summary>The kind of a change in a bag.</summary>
public enum UpdataType
{
    CREATE = 0,
    DELETE = 1,

    /// <summary>An item has been put into a slot, or has received a random attribute.</summary>
    ADD = 2,
    REMOVE = 3,

    /// <summary>The item is about to be removed and can still be looked up.</summary>
    REMOVE_BEFORE = 4,

    /// <summary>The size of the bag.</summary>
    PROPERTY = 5,
    CHANAGE = 6,
}
