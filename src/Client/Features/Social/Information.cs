namespace Orrin.Client.Features.Social;

/// <summary>A player as the menu about him shows him.</summary>
public sealed record Information(string name, int country, int level, string guild, int sex, int job, bool bSpe = false);
