/*
 * Chooses the rebate panel's texts, whose keys contain these numbers.
 */
namespace Orrin.Client.Features;

public enum PayRebateType
{
    NONE = 0,
    OLD = 1,
    NEW = 2,
}
