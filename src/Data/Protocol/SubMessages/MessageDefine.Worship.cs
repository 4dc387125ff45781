namespace Orrin.Data.Protocol;

// Honouring the statues of the best.
public abstract partial class MessageDefine
{
    /// <summary>What came of it; also the key of a text.</summary>
    public enum EmResult
    {
        EM_WORSHIP_RESULT_SUCCEED = 0,
        EM_WORSHIP_RESULT_FAILED = 1,
        EM_WORSHIP_RESULT_TARGET_NOT_FOUND = 2,
        EM_WORSHIP_RESULT_TARGET_ERROR = 3,
        EM_WORSHIP_RESULT_TIMES_LIMIT = 4,
        EM_WORSHIP_RESULT_LACK_RESOURCE = 5,
        EM_WORSHIP_RESULT_DIS_TO_FAR = 6,
    }

    /// <summary>For copper, or for trade silver.</summary>
    public enum EmCostType
    {
        FREE_WORSHIP = 0,
        COST_WORSHIP = 1,
    }
}
