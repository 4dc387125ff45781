namespace Orrin.Client.Features.Character;

/// <summary>The items that the bag shows.</summary>
public enum PackItemTab
{
    All = 0,
    Equipment = 1,
    Material = 2,
    Other = 3,
    Empty = 4,
    Locked = 5,
}
