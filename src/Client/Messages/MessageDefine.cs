using Orrin.Client.Features.Activities;

namespace Orrin.Client.Messages;

/// <summary>Data that features read from messages, in addition to the enumerations of the protocol.</summary>
public abstract partial class MessageDefine : Data.Protocol.MessageDefine
{
    // Effects for events that the server reports.
    public const string GloryUpEffectID = "90001";
    public const string TowerDestroyEffectID = "GVG_TowerBroken";
    public const string BaseLandDestroyEffectID = "GVG_HomeBroken";

    public const string PARTNER_VIEW_ID = "12";
    public const string PARTNER_SKILL_VIEW_ID = "14";
    public const string EUIROLERENOVATE = "EUI_RoleRenovate";
    public const string PREFIXPETTALENT = "Pet_Talent_";

    public const float ROLE_HIGHT = 1.5f;

    /// <summary>The wines of a feast.</summary>
    public static readonly string[] WINEIDS = ["Item2120007", "Item2120008", "Item2120009", "Item2120010"];

    /// <summary>Whether the main window shows this activity itself.</summary>
    public static bool IsPlayerMainActivity(int type) =>
        (DynamicActType)type is DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR or DynamicActType.DYNAMIC_ACT_TYPE_CROSSBATTLE;

    /// <summary>Whether this activity is a shop that is open for a limited time.</summary>
    public static bool IsLimitTimeShopActivity(int ID) => (DynamicActType)ID is DynamicActType.DYNAMIC_ACT_TYPE_RIDE_STEP_SHOP
        or DynamicActType.DYNAMIC_ACT_TYPE_MERIDIAN_SHOP or DynamicActType.DYNAMIC_ACT_TYPE_JEWEL_SHOP
        or DynamicActType.DYNAMIC_ACT_TYPE_MARKER_ITEM_SHOP;

    /// <summary>Whether the welfare window has an activity with a limited time.</summary>
    public static bool HaveLimitActivityInPanel() =>
        ObjectManager.mRole?.Get<Welfare>().welfareDic.GetValueOrDefault((int)BelongType.BELONG_TYPE_LimitActivity)?.Exists(activity =>
            !IsPlayerMainActivity(activity.ID)
            && (activity.ID != (int)DynamicActType.DYNAMIC_ACT_TYPE_WISH
                || ObjectManager.mRole?.VipLevel >= GameConfigManager.GetIntVal("WishVipLevel"))) == true;
}
