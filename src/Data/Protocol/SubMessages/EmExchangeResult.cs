namespace Orrin.Data.Protocol;

/// <summary>What came of an exchange of items; the names are keys of texts.</summary>
public enum EmExchangeResult
{
    EM_EXCHANGE_RESULT_SUCCEED = 0,
    EM_EXCHANGE_RESULT_LACK_RES = 1,
    EM_EXCHANGE_RESULT_BAG_LACK_SPACE = 2,
    EM_EXCHANGE_RESULT_ID_ERROR = 3,
    EM_EXCHANGE_RESULT_UNKNOW_ERROR = 4,
}
