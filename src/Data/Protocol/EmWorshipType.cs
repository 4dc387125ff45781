namespace Orrin.Data.Protocol;

/// <summary>The achievement for which a player has a statue.</summary>
public enum EmWorshipType
{
    EM_WORSHIP_TYPE_KING = 1,
    EM_WORSHIP_TYPE_LEVEL = 2,
    EM_WORSHIP_TYPE_CHARM = 3,
    EM_WORSHIP_TYPE_ARENA = 4,
    EM_WORSHIP_TYPE_POWER = 5,
    EM_WORSHIP_TYPE_REVENGE = 6,
    EM_WORSHIP_TYPE_WEALTH = 7,
}
