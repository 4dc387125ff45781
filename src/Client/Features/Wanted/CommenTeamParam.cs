namespace Orrin.Client.Features.Wanted;

/// <summary>A player who hunts for a bounty.</summary>
/// <param name="fight">His fighting power.</param>
/// <param name="startTime">Since when, as the server counts.</param>
public sealed record CommenTeamParam(string name, int level, int fight, long startTime, int job);
