/*
 * Offers ways out of a full bag behind separate buttons: unlocking more slots, or leaving for the
 * forge, compose or shop window. OnInit binds the buttons. OnOpen shows or hides the forge button
 * by the role's current level and listens for level changes, so the button can appear while the
 * panel is open.
 */
using Orrin.Client.Features.Shop;

namespace Orrin.Client.Features.Character;

/// <summary>Remedies for a full bag: more slots, smelting, composing, the shop.</summary>
public sealed class BagExpansionPanel : PanelLogic
{
    private const int MinForgeLevel = 15;

    protected override void OnInit()
    {
        BindButton(Need<Button>("BG"), HideSelf);
        BindButton(Need<Button>("Root/BtnGroup/Expand"), Expand);
        BindButton(Need<Button>("Root/BtnGroup/Forge"), () =>
        {
            UIManager.HidePanel<CharacterMainPanel>();
            Open("ForgePanel");
        });
        BindButton(Need<Button>("Root/BtnGroup/Compose"), () => Open("ComposePanel"));
        BindButton(Need<Button>("Root/BtnGroup/Mall"), () =>
        {
            HideSelf();
            PayShoppingPanel.Show(ShopPanelTab.Commerce);
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        ObjectManager.mRole?.Changes(ObjPropDefine.PropLevel).Add(this, ShowForge);
        if (ObjectManager.mRole is { } role)
            ShowForge(role);
    }

    private void ShowForge(CGameObject role) =>
        Need("Root/BtnGroup/Forge").Active = role.IntOf(ObjPropDefine.PropLevel, 1) >= MinForgeLevel;

    private void Open(string window)
    {
        HideSelf();
        UIManager.HidePanel(UIManager.GetPanelScript(window));
        UIManager.CreatePanel(window);
    }

    private void Expand()
    {
        PackageDataViewItem size = Instance.Get<PackageDataView>()!.packageViewProp;
        if (size.mLockedGrid == 0)
        {
            ShowTipText("BagExpansionBagCountMax");
            return;
        }

        // Unlocks no more slots than are still locked. With 40 slots, 10 of them locked, and a
        // BagExpandCount of 15, count is 10 and the call gets 30 + 10 - 1 = 39, the last new slot
        // when counted from 0.
        int count = Math.Min(GameConfigManager.GetIntVal("BagExpandCount"), size.mLockedGrid);
        BagPage.UnLockBag(size.Unlocked + count - 1, HideSelf);
    }
}
