/*
 * Tells RebateButton whether to show: NONE hides it, OLD and NEW don't.
 */
namespace Orrin.Client.Features.Shop;

public enum PayRebateType
{
    NONE = 0,
    OLD = 1,
    NEW = 2,
}
