using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>Names and looks of what the player owns.</summary>
public partial class CRoleObject
{
    private const int SecondsOfDay = 24 * 60 * 60;

    // The texts of the attributes that marks raise, by their numbers from 1.
    private static readonly string[] AttributeTexts =
        ["HPAdd", "AttackAdd", "DefendAdd", "CritAdd", "AttackText", "HitAdd", "TougAdd", "MissAdd"];

    public string RoleName => Name;

    public string mRoleName => Name;

    /// <summary>How many days ago the player made the role, beginning with 1.</summary>
    public long OnCreateDay => ((long)(UtilTools.GetLocalDataTime() - DateTime.UnixEpoch).TotalSeconds - OnLineDay) / SecondsOfDay + 1;

    /// <summary>The scene belongs to an activity.</summary>
    public bool bInActivityScene() => !GameSceneManager.bInBattleGuideScene()
        && (GameSceneManager.GetSceneMode() == SceneMode.PlunderBattle || CheckCloseCamera() || WorldBossManager.BInWorldBossScene());

    /// <summary>The text in the colour of the item's quality.</summary>
    public string GetColor(ItemInfo itemInfo, string str) => $"<color={itemInfo.nameColor}>{str}</color>";

    /// <summary>The item's name, the same for all qualities of equipment.</summary>
    public string GetName(ItemInfo? itemInfo) => itemInfo is null ? ""
        : TextManager.GetNameString(itemInfo.IsEquip ? EquipClientData.WithoutQuality(itemInfo.strID) : itemInfo.strID);

    /// <summary>The item's name in the colour of its quality.</summary>
    public string GetColorName(ItemInfo itemInfo) => GetColor(itemInfo, GetName(itemInfo));

    /// <summary>The name of the item's kind.</summary>
    public string GetItemTypeStr(ItemInfo itemInfo) => TextManager.GetUIString("ItemTipPanel_" + itemInfo switch
    {
        { strID: "Exp" } => "Exp",
        EquipItemInfo equip => $"Position{UtilsProp.GetEquipPosition(equip.strEquipType)}",
        {
            strScript: "Jewel" or "StrengthenStone" or "PolishedStone" or "Material" or "ToolItem" or "BoxItem" or "Key" or "TaskItem" or "MoneyItem",
        } => itemInfo.strScript,
        { strScript: "Soul" } => "Enchant",
        { strScript: "Bianstone" } => "BianStone",
        _ => "Other",
    });

    public List<Mark> GetMarkList() => [.. TemplateManager.GetTemplateData<MarkData>()?.GetAll() ?? []];

    public string getAttrNameByType(int type) => AttributeTexts.ElementAtOrDefault(type - 1) is { } key ? TextManager.GetUIString(key) : "";

    /// <summary>The number of an attribute that marks raise; 0 for others.</summary>
    public int getAttType(string att) => (int)MarkPropGrowData.getAttType(att);
}
