namespace Orrin.Client.Features.Friends;

/// <summary>An apprentice's progress towards graduation.</summary>
/// <param name="flag">1 without a master, as after graduation.</param>
/// <param name="plane">The stage, from 1. After the last one, it is one higher than the number of stages.</param>
public readonly record struct ApprenticePlan(
    int flag, string name, int plane, int maxAddPower, int getKnowledgeCount, int makeTeamCount, int withMasterCount);
