/*
 * Fills one tip window from an item, which may be a stone in the bag, a stone known just by its
 * attributes, or a mere kind of stone. ShowStone resets the layout through ShowKind before it adds
 * levels, attributes and buttons, so SetLeftHideBG has to be called after it. The item cell is
 * recycled on hiding and on closing.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>The tip of a bian stone.</summary>
public sealed class BianstoneTipPanel : PanelLogic
{
    private NormalItem? _cell;

    /// <summary>Shows a stone with its attributes, or a kind of stone, whose random attributes are unknown.</summary>
    /// <param name="withButtons">Whether to show what the player can do with the stone.</param>
    [OpenWith]
    public void ShowStone(PackDataViewBaseItem item, bool withButtons = true)
    {
        ShowKind(item.itemInfo!);
        // An item without a unique id but with attribute packages is neither owned nor a kind: it
        // shows its level and experience, but no buttons.
        bool isOwned = item.uniqueId.Length > 0, isKind = !isOwned && item.packageDic.Count == 0;
        Need<Text>("TipBG/BG/BianstoneLv").Content = UtilTools.FormatWith(TextManager.GetUIString("BianstonePanel_BianLv"), item.level);
        Need<Text>("TipBG/BG/BianstoneExp").Content = UtilTools.FormatWith(TextManager.GetUIString("BianstonePanel_Exp"),
            $"{item.bianStoneExp} / {item.NeedExp}");
        // One line of question marks per colour level, so level 3 gives three. Max guards Repeat,
        // which throws on a negative count.
        string unknownAttributes = !isKind ? ""
            : string.Concat(Enumerable.Repeat($"\n{LabelTool.GreenString("????")}", Math.Max(0, item.itemInfo!.iColorLevel)));
        Need<Text>("TipBG/BG/Attributes").Content = StoneWords.Attributes(item) + unknownAttributes;
        (Need("TipBG/BG/BianstoneLv").Active, Need("TipBG/BG/BianstoneExp").Active) = (!isKind, !isKind);
        Need("TipBG/Tab/Grid").Active = withButtons && isOwned && item.itemInfo!.isShowButtonList
            && !UIManager.HasPanel("AuctionPanel");
        if (withButtons)
            ShowTip.SetItemBtns(item, Need("TipBG/Tab/SourceBtn"), Need("TipBG/Tab/Grid"));
        // A stone that is not in the bag would count as gone at once, so the tip follows the bag
        // just for stones found there.
        if (Instance.Get<PackageDataView>()!.GetPackItemByUID(item.uniqueId) is not null)
            this.CloseWhenGone(item);
    }

    /// <summary>Puts the tip to the left, beside another window that stays usable.</summary>
    public void SetLeftHideBG()
    {
        Need("Mask").Active = false;
        Area tip = Need("TipBG").Area!;
        // Moves the tip left by half its own width: a width of 400 gives x = -200.
        tip.AnchoredPosition = new(-tip.Width / 2, 0);
        Need("TipBG/BG/Sell").Active = false;
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);

    protected override void OnHide() => NormalItem.Recycle(ref _cell);

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _cell);

    protected override Button? FindEscapeButton() => Need<Button>("Mask");

    private void ShowKind(ItemInfo info)
    {
        // Undoes what SetLeftHideBG changed, in case the same window is shown again in its normal
        // place.
        Need("Mask").Active = true;
        Need("TipBG").Area!.AnchoredPosition = default;
        Need<Text>("TipBG/BG/Title").Content = UtilsProp.GetColorName(info);
        NormalItem.Show(ref _cell, Need("TipBG/BG/ItemPoint"), new() { itemInfo = info });
        Need("TipBG/BG/Sell").Active = info.iSellPrice != 0;
        Need<Text>("TipBG/BG/Sell/Text").Content = $"{info.iSellPrice:N0}";
        Need<Text>("TipBG/BG/Type").Content = TextManager.GetUIString("BianStoneType") ?? "";
        Need("TipBG/BG/UseLv").Active = info.iLimitLevel > 0;
        Need<Text>("TipBG/BG/UseLv").Content = UtilTools.FormatWith(TextManager.GetUIString("BianstonePanel_Level"), info.iLimitLevel);
        Need<Text>("TipBG/BG/Des").Content = TextManager.GetItemDesc($"{info.strID}_desc") ?? "";
    }
}
