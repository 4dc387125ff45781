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

// What happens to the player while he tries things on.
public sealed partial class FashionPanel
{
    private const string UnlockFlash = "EUI_Fashion01";
    private const string WearFlash = "EUI_Fashion02";

    private static FashionRedPointTipper? FashionDot =>
        RedPointTiperManager.GetRedPointTipper(Kind.FashionRedPointTipper) as FashionRedPointTipper;

    private static RPTTreeNode? MountDot => RedPointTiperManager.GetRedPointTipper(Kind.MountRedPointTipper);

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Wardrobe>().fashionRecordData.Changed.Add(this, OnFashionRecordChange);
        role.Get<Wardrobe>().fashionUnLockRecordData.Changed.Add(this, OnFashionUnLockRecordChange);
        role.Get<Mounts>().SkinsChanged.Add(this, OnSkinsChanged);
        ShowMoney();
        role.Changes(ObjPropDefine.PropFightState).Add(this, OnDisturbed);
        role.Changes(ObjPropDefine.PropDead).Add(this, OnDisturbed);
        role.Changes(ObjPropDefine.PropWeapon).Add(this, OnDressed);
        role.Changes(ObjPropDefine.PropCloth).Add(this, OnDressed);
    }

    private void BeginNews()
    {
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
        FashionDot?.Show(ShowFashionDots);
        MountDot?.ForceRefresh();
        RefreshFightValue();
    }

    private static void EndNews() => FashionDot?.Show(null);

    public override void Paint()
    {
        LoopScrollManager.RefreshData(List);
        _detail.RefreshBaseInfoPart();
        ShowMountDots();
    }

    private void OnSkinsChanged(Mounts mounts) => SkinChangCallback();

    /// <summary>A fight, or death.</summary>
    private void OnDisturbed(CGameObject role) => HideSelf();

    private void OnFashionRecordChange(RecordNews<int, FashionRecordItem> news)
    {
        Repaint();
        if (news.Mode != RecordMode.REMOVE && news.Item.id.Length > 0 && news.Item.id == Chosen?.id)
            ShowEff(WearFlash);
    }

    private void OnFashionUnLockRecordChange(RecordNews<string, FashionUnLockRecordItem> news)
    {
        Repaint();
        RefreshFightValue();
        if (news.Mode != RecordMode.ADD || news.Key != Chosen?.id)
            return;
        ShowEff(UnlockFlash);
        SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetSysString("FashionPanel_UnLockSuccess"), TextManager.GetNameString(news.Key)), true);
    }

    /// <summary>The role has put something on or off for good, and shows it.</summary>
    private void OnDressed(CGameObject role)
    {
        if (IsShow())
            WearOwn();
    }

    /// <summary>Flashes over the chosen cell, if it is in view.</summary>
    private void ShowEff(string effect)
    {
        int index = _entries.FindIndex(entry => entry.id == Chosen?.id);
        if (index < List.FirstIndex || index >= List.EndIndex)
            return;
        Node place = Need("Root/Flash");
        place.Position = List.Cells[index - List.FirstIndex].Position;
        EffectControl.PlayUIEffect(effect, place);
    }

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
        Repaint();
    }

    private void ShowMountDots()
    {
        (bool normal, bool rare, bool newNormal, bool newRare) = (false, false, false, false);
        if (HasMount())
        {
            Role!.Get<Mounts>().CanHaveUnlockMount(out normal, out rare);
            Role.Get<Mounts>().CanHaveNewSkin(out newNormal, out newRare);
        }

        Need("Root/Right/MountTabs/TabNormal/RedPoint").Active = normal || newNormal;
        Need("Root/Right/MountTabs/TabAdvance/RedPoint").Active = rare || newRare;
        Need("Root/Left/FuncBtns/MountBtn/RedPoint").Active = normal || newNormal || rare || newRare;
    }
}
