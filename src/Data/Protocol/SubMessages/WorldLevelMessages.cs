/*
 * Pairs a query with its reply; both are 0, so only the direction distinguishes them.
 */
namespace Orrin.Data.Protocol;

public enum WorldLevelC2SMsg
{
    WLM_C2S_QUERY_ADD_EXP_DATA = 0,
}

public enum WorldLevelS2CMsg
{
    WLM_S2C_REV_ADD_EXP_DATA = 0,
}
