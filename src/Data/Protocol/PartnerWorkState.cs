namespace Orrin.Data.Protocol;

/// <summary>What a partner does at the moment.</summary>
public enum PartnerWorkState
{
    NotInFight = 0,
    InFight = 1,
    Helping = 2,
}
