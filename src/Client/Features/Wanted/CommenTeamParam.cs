namespace Orrin.Client.Features.Wanted;

/// <summary>A player who hunts for a bounty.</summary>
/// <param name="fight">The player's power.</param>
/// <param name="startTime">When the hunt began: the server's Unix time in seconds.</param>
public sealed record CommenTeamParam(string name, int level, int fight, long startTime, int job);
