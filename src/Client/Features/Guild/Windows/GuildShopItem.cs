using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Guild;

/// <summary>Something that the guild's shop can sell.</summary>
[Layout("GuildPanel/GuildShopItem")]
public sealed class GuildShopItem : SubPanelLogic
{
    /// <summary>As members see it: how many they may buy, or from which level of the shop on it is there.</summary>
    public void Show(GuildShopUnit good, bool isChosen, Action choose)
    {
        if (good.GeTpl is not { } row)
            return;
        bool isThere = IsUnlocked(row);
        Describe(row, isChosen, choose);
        Need("goLock").Active = good.bLock;
        Need("Check").Active = false;
        Need<Text>("textLimit").Content = isThere ? $"{TextManager.GetUIString("GuildInfoPanel_BuyLimit")}{good.num}/{row.MemberLimit}"
            : LevelFor(row);
    }

    /// <summary>As officers see it, who choose what the shop has tomorrow.</summary>
    public void ShowChoice(GuildShopTpl row, bool isChosen, Action choose)
    {
        Describe(row, isChosen, choose);
        Need("goLock").Active = !IsUnlocked(row);
        Need("Check").Active = isChosen;
        Need<Text>("textLimit").Content = IsUnlocked(row) ? "" : LevelFor(row);
    }

    /// <summary>Whether the shop's building is large enough for it.</summary>
    internal static bool IsUnlocked(GuildShopTpl row) =>
        ObjectManager.mRole?.Get<GuildLife>().LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN) >= row.UnlockLevel;

    private static string LevelFor(GuildShopTpl row) =>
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
