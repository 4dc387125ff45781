namespace Orrin.Client.Features.Character;

/// <summary>What has changed in a bag.</summary>
/// <param name="Index">The item's place; 0 for the bag itself.</param>
/// <param name="Property">The item's property that has changed, or empty.</param>
public readonly record struct BagNews(UpdataType Type, int Index, string Property);
