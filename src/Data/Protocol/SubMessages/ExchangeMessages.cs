namespace Orrin.Data.Protocol;

/// <summary>Client messages about exchanging items.</summary>
public enum CSMsgExchange
{
    NET_MSG_CS_EXCHANGE_ITEM_REQ = 1,
}

/// <summary>Server messages about exchanging items.</summary>
public enum SCMsgExchange
{
    NET_MSG_SC_EXCHANGE_ITEM_RSP = 1,
}

/// <summary>The results of an exchange of items. The names are keys of texts.</summary>
public enum EmExchangeResult
{
    EM_EXCHANGE_RESULT_SUCCEED = 0,
    EM_EXCHANGE_RESULT_LACK_RES = 1,
    EM_EXCHANGE_RESULT_BAG_LACK_SPACE = 2,
    EM_EXCHANGE_RESULT_ID_ERROR = 3,
    EM_EXCHANGE_RESULT_UNKNOW_ERROR = 4,
}
