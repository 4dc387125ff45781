namespace Orrin.Client.Features.Character;

/// <summary>The filters of the bag. The window has no buttons for the last two.</summary>
public enum PackItemTab
{
    All = 0,
    Equipment = 1,
    Material = 2,
    Other = 3,
    Empty = 4,
    Locked = 5,
}
