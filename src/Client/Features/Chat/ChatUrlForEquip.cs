namespace Orrin.Client.Features.Chat;

/// <summary>The data in a link to a piece of equipment. All clients rely on these names.</summary>
public sealed record ChatUrlForEquip(string itemId, int sex, int quality, int starLevel, string extraProp, string specialProp, int power);
