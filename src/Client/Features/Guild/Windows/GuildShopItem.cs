using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Guild;

/// <summary>An item that the guild's shop can sell.</summary>
[Layout("GuildPanel/GuildShopItem")]
public sealed class GuildShopItem : SubPanelLogic
{
    /// <summary>The members' view: how many they may still buy, or the shop level that the item needs.</summary>
    public void Show(GuildShopUnit good, bool isChosen, Action choose)
    {
        if (good.GeTpl is not { } row)
            return;
        bool isUnlocked = IsUnlocked(row);
        Describe(row, isChosen, choose);
        Need("goLock").Active = good.bLock;
        Need("Check").Active = false;
        Need<Text>("textLimit").Content = isUnlocked ? $"{TextManager.GetUIString("GuildInfoPanel_BuyLimit")}{good.num}/{row.MemberLimit}"
            : RequiredLevelText(row);
    }

    /// <summary>The officers' view, in which they choose tomorrow's goods.</summary>
    public void ShowChoice(GuildShopTpl row, bool isChosen, Action choose)
    {
        Describe(row, isChosen, choose);
        Need("goLock").Active = !IsUnlocked(row);
        Need("Check").Active = isChosen;
        Need<Text>("textLimit").Content = IsUnlocked(row) ? "" : RequiredLevelText(row);
    }

    /// <summary>Whether the shop's level is high enough for the item.</summary>
    internal static bool IsUnlocked(GuildShopTpl row) =>
        ObjectManager.mRole?.Get<GuildLife>().LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN) >= row.UnlockLevel;

    private static string RequiredLevelText(GuildShopTpl row) =>
        UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_BuyLevel"), row.UnlockLevel);

    private void Describe(GuildShopTpl row, bool isChosen, Action choose)
    {
        Open();
        if (UtilsProp.GetItemInfo(row.ItemID, 0) is { } item)
        {
            BindImage(Need<Image>("Icon"), UtilsProp.GetItemIconPath(item));
            Need<Text>("textName").Content = UtilsProp.GetColorName(item);
        }
        Need<Text>("textCost").Content = $"{TextManager.GetUIString("GuildInfoPanel_BuyCostText")}{row.NeedContrib:N0}";
        Need("selectedGo").Active = isChosen;
        BindButton(Node.GetComponent<Button>()!, choose, ButtonAniType.none, isClear: true);
    }
}
