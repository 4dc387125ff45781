/*
 * Names container numbers as constants. The numbers have gaps, such as 2 to 6 and 16, so they are
 * identifiers and not indexes to loop over.
 */
namespace Orrin.Data.Protocol;

/// <summary>The numbers of the player's containers.</summary>
public static class DataViewRecordNameDefine
{
    public const int RoleEquipDataViewId = 1;
    public const int SKILLVIEWID = 7;
    public const int VIEWPORT_BUFFER = 8;
    public const int MOUNT = 11;
    public const int VIEWPORT_PARTNER = 12;
    public const int VIEWPORT_ITEM_TEMPBOX = 13;
    public const int VIEWPORT_PARTNER_SKILL = 14;
    public const int VIEWPORT_MERIDIAN_BOX = 15;
    public const int VIEWPORT_ITEM_BOX = 17;
    public const int MarkViewID = 21;
}
