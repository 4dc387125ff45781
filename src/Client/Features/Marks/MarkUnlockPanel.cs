/*
 * Shows what a skin costs and gives, and asks for it to be unlocked. ShowSkin stores the skin and
 * fills the window; after that, changes in the bag, the mark or the owned skins only refresh the
 * conditions through ShowUnlockCondition. Unlock checks the same conditions again before it sends
 * the request, since the button can be pressed while some are unmet.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The requirements and the attributes of a mark's skin.</summary>
public sealed class MarkUnlockPanel : PanelLogic
{
    private NodeCopies _attributes = null!;
    private NormalItem? _item;
    private TplMarkApperance? _skin;

    private static (string Item, int Count) PriceOf(TplMarkApperance skin) => TemplateUtilTools.ParseKeyNumber(skin.ItemCost);

    [OpenWith]
    public void ShowSkin(TplMarkApperance skin)
    {
        // Must be set before ShowUnlockCondition, which does nothing without a skin.
        _skin = skin;
        BindText(Need<Text>("Title"), skin.SkinID);
        BindImage(Need<Image>("Picture"), ResourceDefine.IconItemPath + skin.SkinID);
        _attributes.Show(UtilsProp.GetPropPack(PropManager.GetFashionPropPack(skin.PropPackage)),
            static (node, attribute) => node.GetOrAddComponent<MarkAttr>().RefreshProp(attribute));
        ShowUnlockCondition();
    }

    protected override void OnInit()
    {
        _attributes = new(Need("attPrefab"), Need("newPrefabContainer"));
        BindButton(Need<Button>("closeBtn"), HideSelf);
        BindButton(Need<Button>("Shade"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("unlockBtn"), Unlock);
        // These views don't belong to one role and are listened to from the start. The record of
        // owned skins comes from the role, so OnRole adds that listener.
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowUnlockCondition());
        Instance.Get<MarkDataView>()!.markModifyCallBack.Add(this, _ => ShowUnlockCondition());
    }

    protected override void OnRole(CRoleObject role) =>
        role.Get<Marks>().markAppearanceRecordData.AddMarkAppearanceCallBack.Add(this, _ => ShowUnlockCondition());

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _item);

    /// <summary>
    /// Red only below the need: 3 of 5 gives a red 3, while 5 of 5 gives a green 5.
    /// </summary>
    private static string FormatCount(int have, int need) =>
        $"{(have < need ? LabelTool.BattleRed($"{have}") : LabelTool.BattleGreen($"{have}"))}/{need}";

    /// <summary>
    /// A mark that the player doesn't have counts as 0 stars, whatever level its row holds.
    /// </summary>
    private static int StarsOf(TplMarkApperance skin) =>
        TemplateManager.GetTemplateData<MarkData>()?.Find(skin.MarkID) is { isHave: true } mark ? mark.level : 0;

    private static bool Owns(string skin) => ObjectManager.mRole?.Get<Marks>().Owns(skin) == true;

    private void ShowUnlockCondition()
    {
        // The listeners can fire before ShowSkin has set a skin.
        if (_skin is not { } skin)
            return;
        (Need("preCondition").Active, Need("markLvCondition").Active, Need("itemCondition").Active) =
            (skin.NeedSkinID.Length > 0, skin.NeedMarkLv != 0, skin.ItemCost.Length > 0);
        // Texts are filled for hidden conditions too; only the node of each condition decides
        // whether it is seen.
        BindTextFormat(Need<Text>("preCondition"), "UnLockMarkSkin_01", TextManager.GetUIString(skin.NeedSkinID));
        Need<Text>("condition01").Content = FormatCount(Owns(skin.NeedSkinID) ? 1 : 0, 1);
        BindTextFormat(Need<Text>("markLvCondition"), "UnLockMarkSkin_02", skin.NeedMarkLv);
        Need<Text>("condition02").Content = FormatCount(StarsOf(skin), skin.NeedMarkLv);

        if (skin.ItemCost.Length == 0)
        {
            // Gives back an icon that may be left from a skin with a price, and returns before the
            // empty price is parsed.
            NormalItem.Recycle(ref _item);
            return;
        }
        var (item, count) = PriceOf(skin);
        Need<Text>("itemCondition").Content = TextManager.GetNameString(item);
        Need<Text>("condition03").Content = FormatCount(Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item), count);
        NormalItem.ShowPrice(ref _item, Need("normalPoint"), item, count);
    }

    /// <summary>A missing item is reported first, since the player can buy it, then the conditions that take time.</summary>
    private void Unlock()
    {
        if (_skin is { } skin && ObjectManager.mRole is { } role)
        {
            var (item, count) = PriceOf(skin);
            if (skin.ItemCost.Length == 0 || role.Get<Purse>().HaveEnoughItem(item, count, jumpTo: true))
            {
                // The request is sent only if neither check objects. An empty NeedSkinID means
                // that no other skin is needed.
                if (StarsOf(skin) < skin.NeedMarkLv)
                    ShowTipText("MarkerPanel_UnLockCondition02");
                else if (skin.NeedSkinID.Length > 0 && !Owns(skin.NeedSkinID))
                    ShowTipText("MarkerPanel_UnLockCondition01");
                else
                    Marks.UnlockSkin(skin);
            }
        }
        // Closes the window in every case, also after a tip about an unmet condition.
        HideSelf();
    }
}
