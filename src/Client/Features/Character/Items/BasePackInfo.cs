namespace Orrin.Client.Features.Character;

/// <summary>An attribute and its value, as windows list them.</summary>
/// <param name="ValueName">Its name in tables, such as "HPAdd", or the one that players read.</param>
/// <param name="ValueNum">A number, a range such as "10~20", or a percentage.</param>
public sealed record BasePackInfo(string ValueName, string ValueNum);
