namespace Orrin.Client.Features.Friends;

/// <summary>How far somebody is on the way to his graduation.</summary>
/// <param name="flag">1 when it is behind him.</param>
/// <param name="plane">The stage, from 1; one more than there are once all are done.</param>
public readonly record struct ApprenticePlan(
    int flag, string name, int plane, int maxAddPower, int getKnowledgeCount, int makeTeamCount, int withMasterCount);
