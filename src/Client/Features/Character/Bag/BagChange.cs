namespace Orrin.Client.Features.Character;

/// <param name="Index">The item's slot; 0 for the bag itself.</param>
/// <param name="Property">The item's property that has changed, or empty.</param>
public readonly record struct BagChange(UpdataType Type, int Index, string Property);
