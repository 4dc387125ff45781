namespace Orrin.Client.Features.Chat;

/// <summary>What a link says of a piece of equipment, in the order and under the names that all clients read.</summary>
public sealed record ChatUrlForEquip(string itemId, int sex, int quality, int starLevel, string extraProp, string specialProp, int power);
