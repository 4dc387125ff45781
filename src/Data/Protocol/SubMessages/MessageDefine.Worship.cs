namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>The results of worshipping. Some of the names are keys of texts.</summary>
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

    /// <summary>The price: copper or trade silver.</summary>
    public enum EmCostType
    {
        FREE_WORSHIP = 0,
        COST_WORSHIP = 1,
    }
}
