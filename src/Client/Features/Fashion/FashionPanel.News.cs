/*
 * Keeps the open wardrobe in step with the role's records, money, pack and red dots. OnRole
 * subscribes to the role, while OnOpen calls StartListening for the pack and the dots, and OnHide
 * calls StopListening. Most handlers end in a repaint, which Paint carries out for the cells, the
 * detail part and the mount dots.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Data.Tables.FashionType;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Fashion;

// Reacts to changes of the role while the window is open.
public sealed partial class FashionPanel
{
    private const string UnlockEffect = "EUI_Fashion01";
    private const string WearEffect = "EUI_Fashion02";

    /// <summary>
    /// Null if the dot isn't registered or has another type; callers then skip it.
    /// </summary>
    private static FashionRedPointTipper? FashionDot =>
        RedPointTiperManager.GetRedPointTipper(Kind.FashionRedPointTipper) as FashionRedPointTipper;

    private static RPTTreeNode? MountDot => RedPointTiperManager.GetRedPointTipper(Kind.MountRedPointTipper);

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Wardrobe>().fashionRecordData.Changed.Add(this, OnFashionRecordChange);
        role.Get<Wardrobe>().fashionUnLockRecordData.Changed.Add(this, OnFashionUnLockRecordChange);
        role.Get<Mounts>().SkinsChanged.Add(this, OnSkinsChanged);
        ShowMoney();
        role.Changes(ObjPropDefine.PropFightState).Add(this, OnFightOrDeath);
        role.Changes(ObjPropDefine.PropDead).Add(this, OnFightOrDeath);
        role.Changes(ObjPropDefine.PropWeapon).Add(this, OnEquipmentChanged);
        role.Changes(ObjPropDefine.PropCloth).Add(this, OnEquipmentChanged);
    }

    private void StartListening()
    {
        // The pack decides whether a price can be paid, so the buttons depend on it.
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
        // SetListener calls back at once, so the dots are right before the next check.
        FashionDot?.SetListener(ShowFashionDots);
        MountDot?.ForceRefresh();
        RefreshFightValue();
    }

    /// <summary>
    /// The dot holds a single listener, so null removes this window's, and a repeated call changes
    /// nothing.
    /// </summary>
    private static void StopListening() => FashionDot?.SetListener(null);

    public override void Paint()
    {
        LoopScrollManager.RefreshData(List);
        _detail.RefreshBaseInfoPart();
        ShowMountDots();
    }

    private void OnSkinsChanged(Mounts mounts) => SkinChangCallback();

    /// <summary>
    /// Closes the window on a change of either property, whatever the new value is.
    /// </summary>
    private void OnFightOrDeath(CGameObject role) => HideSelf();

    private void OnFashionRecordChange(RecordChange<int, FashionRecordItem> change)
    {
        Repaint();
        // A removal or an empty id means that something was taken off, which plays no effect.
        // Neither does wearing a fashion other than the chosen one.
        if (change.Mode != RecordMode.REMOVE && change.Item.id.Length > 0 && change.Item.id == Chosen?.id)
            ShowEff(WearEffect);
    }

    private void OnFashionUnLockRecordChange(RecordChange<string, FashionUnLockRecordItem> change)
    {
        Repaint();
        RefreshFightValue();
        // Only a new record for the chosen fashion is celebrated. Other changes, such as to an
        // existing record, stop after the repaint and the new power value.
        if (change.Mode != RecordMode.ADD || change.Key != Chosen?.id)
            return;
        ShowEff(UnlockEffect);
        SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetSysString("FashionPanel_UnLockSuccess"), TextManager.GetNameString(change.Key)), true);
    }

    /// <summary>Shows the role's own clothes again after they have changed.</summary>
    private void OnEquipmentChanged(CGameObject role)
    {
        if (IsShow())
            ShowOwnClothes();
    }

    /// <summary>Plays an effect over the chosen cell, if it is in view.</summary>
    private void ShowEff(string effect)
    {
        // Gives -1 if nothing is chosen or listed, which the check below rejects. Cells holds just
        // the visible range: with FirstIndex 6 and EndIndex 12, entry 8 is at Cells[2].
        int index = _entries.FindIndex(entry => entry.id == Chosen?.id);
        if (index < List.FirstIndex || index >= List.EndIndex)
            return;
        Node effectNode = Need("Root/Flash");
        effectNode.Position = List.Cells[index - List.FirstIndex].Position;
        EffectControl.PlayUIEffect(effect, effectNode);
    }

    /// <summary>
    /// Without a role an empty pack is rated, so the text still gets a value.
    /// </summary>
    private void RefreshFightValue() => Need<Text>("Root/Left/FuncBtns/Fight/Value").Content =
        $"{UtilsProp.GetBattleAbility(Role?.Get<Wardrobe>().GetFashionTotalAddPackage() ?? new PropPackNew(), 1):N0}";

    private void ShowMoney()
    {
        Need<Text>("Root/Money/Money/Text").ShowOwned(CapitalType.CAPITAL_Gold);
        Need<Text>("Root/Money/Coin/Text").ShowOwned(CapitalType.CAPITAL_COPPER);
        Need<Text>("Root/Money/Silver/Text").ShowOwned(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("Root/Money/BindGold/Text").ShowOwned(CapitalType.CAPITAL_BIND_GOLD);
    }

    private void ShowFashionDots(IReadOnlyList<FashionMainTpl> unlockable)
    {
        Need("Root/Left/FuncBtns/WeaponBtn/RedPoint").Active = unlockable.Any(static fashion => fashion.Type == (int)FASHION_TYPE_WEAPON);
        Need("Root/Left/FuncBtns/ClothBtn/RedPoint").Active = unlockable.Any(static fashion => fashion.Type == (int)FASHION_TYPE_CLOTH);
        // The cells ask CheckRedpoint, which reads the same list, so they need painting after it
        // has changed.
        Repaint();
    }

    private void ShowMountDots()
    {
        (bool normal, bool rare, bool newNormal, bool newRare) = (false, false, false, false);
        // Without a mount all four flags stay false, which turns the dots off.
        if (HasMount())
        {
            Role!.Get<Mounts>().CanHaveUnlockMount(out normal, out rare);
            Role.Get<Mounts>().CanHaveNewSkin(out newNormal, out newRare);
        }

        Need("Root/Right/MountTabs/TabNormal/RedPoint").Active = normal || newNormal;
        Need("Root/Right/MountTabs/TabAdvance/RedPoint").Active = rare || newRare;
        // The mount button sums up both tabs, so a dot on either one lights it.
        Need("Root/Left/FuncBtns/MountBtn/RedPoint").Active = normal || newNormal || rare || newRare;
    }
}
