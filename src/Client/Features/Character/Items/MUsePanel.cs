/*
 * Lets the player pick a number between 1 and a limit, then uses or sells that many of a stack.
 * MUseItem and SellItem both go through Show, which stores the item, the action and the limit. The
 * input field itself holds the chosen number, and Count reads and writes it within the limit.
 * Confirm passes the number on to the bag or to StartSellItem, which asks once more before
 * ConfirmSell sends the command.
 */
using Orrin.Client.Messages;
using Orrin.Client.Presentation;

namespace Orrin.Client.Features.Character;

/// <summary>Asks how many items of a stack to use or to sell.</summary>
public sealed class MUsePanel : PanelLogic
{
    private const int MaxUsedAtOnce = 50;
    private const int SoldSound = 129;

    private ActionType _type;
    private PackDataViewBaseItem _item = new();
    private NormalItem? _cell;
    /// <summary>
    /// Must be at least 1, because Math.Clamp throws if the upper bound is below the lower one.
    /// </summary>
    private int _limit = 1;

    public enum ActionType
    {
        Use = 0,
        Sell = 1,
    }

    private int Count
    {
        // Clamped on reading too, since the player can type any number: with a limit of 50, a
        // typed 80 counts as 50.
        get => Math.Clamp(TemplateUtilTools.IntParse(Need<InputField>("UseItemBg/InputField").Text), 1, _limit);
        set
        {
            // The buttons rely on this clamp: at 45 of 50, adding 10 gives 50, and at 5, taking 10
            // away gives 1.
            Need<InputField>("UseItemBg/InputField").Text = $"{Math.Clamp(value, 1, _limit)}";
            ShowSellPrice();
        }
    }

    [OpenWith]
    public void MUseItem(PackDataViewBaseItem item)
    {
        Show(item, ActionType.Use, "ItemTipPanel_Muse", Math.Min(item.StackNumber, MaxUsedAtOnce));
        // The window is already filled here, so a role below the item's level, or a missing role,
        // gets a message and the window hides again. A level equal to the limit is enough.
        if (ObjectManager.mRole is { } role && role.mLevel >= item.itemInfo!.iLimitLevel)
            return;
        SystemText.ShowNoneSystemText(TextManager.GetString("ItemTipPanel_UseTip"));
        HideSelf();
    }

    [OpenWith]
    public void SellItem(PackDataViewBaseItem item) => Show(item, ActionType.Sell, "ItemTipPanel_Sell", item.StackNumber);

    public void ShowSellPrice()
    {
        // The price is widened to long before multiplying, because 50,000 pieces at 50,000 each
        // make 2,500,000,000, more than an int holds.
        if (_type == ActionType.Sell)
            Need<Text>("UseItemBg/Sell/Text").Content = $"{(long)(_item.itemInfo?.iSellPrice ?? 0) * Count:N0}";
    }

    /// <summary>Asks the player to confirm the sale.</summary>
    public static void StartSellItem(PackDataViewBaseItem item, int sellNum)
    {
        if (ObjectManager.mRole is not { } role || item.itemInfo is not { } info)
            return;
        string name = UtilsProp.GetColor(info, $"[{UtilsProp.GetName(info)}]");
        string question = UtilTools.FormatWith(
            TextManager.GetUIString(sellNum == 1 ? "ItemTipPanel_ConfirmSell2" : "ItemTipPanel_ConfirmSell1"), name, sellNum);
        string price = UtilTools.FormatWith(TextManager.GetUIString("ItemTipPanel_SellFor"), (long)info.iSellPrice * sellNum);
        // The callback keeps the item and number it was given, so the answer doesn't depend on
        // this panel, which Confirm hides right after asking.
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("ItemTipPanel_Sell2"), $"{question}\n{price}",
            PromptType.Style.CANCEL_OK, _ => ConfirmSell(item, sellNum));
    }

    public static void ConfirmSell(PackDataViewBaseItem? item, int sellNum)
    {
        if (item is null)
            return;
        // Only plays the sound and sends the request; the item's count isn't changed here.
        SoundControl.PlayUIAudio(SoldSound);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_SELL,
            item.uniqueId, sellNum, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("ClosedBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("UseItemBg/Cancel"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("UseItemBg/Confirm"), Confirm, ButtonAniType.none);
        BindButton(Need<Button>("UseItemBg/Plus"), () => Count++);
        BindButton(Need<Button>("UseItemBg/Minus"), () => Count--);
        BindButton(Need<Button>("UseItemBg/PlusM"), () => Count += 10);
        BindButton(Need<Button>("UseItemBg/MinusM"), () => Count -= 10);
        Need<InputField>("UseItemBg/InputField").Changed.Add(_ => ShowSellPrice());
        // Writes the clamped number back once typing ends. During typing only the price follows,
        // so the player's text isn't replaced halfway.
        Need<InputField>("UseItemBg/InputField").Ended.Add(_ => Count = Count);
    }

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _cell);

    private void Show(PackDataViewBaseItem item, ActionType type, string title, int limit)
    {
        (_item, _type, _limit) = (item, type, Math.Max(1, limit));
        BindText(Need<Text>("UseItemBg/Title"), title);
        Need("UseItemBg/Sell").Active = type == ActionType.Sell;
        // Gives back the cell of an earlier item if the panel is filled again without closing.
        NormalItem.Recycle(ref _cell);
        _cell = UIManager.CreateNormalItem(item.itemInfo, item.StackNumber);
        if (_cell != null)
            _cell.PutInto(Need("UseItemBg/ItemPoint"));
        Need<Text>("UseItemBg/Name").Content = UtilsProp.GetColorName(item.itemInfo!);
        // Starts at the highest number. The setter needs the new item, action and limit, so they
        // are stored first.
        Count = _limit;
        this.CloseWhenGone(item);
    }

    private void Confirm()
    {
        if (_type == ActionType.Sell)
            StartSellItem(_item, Count);
        else
            Bag.OnLogicUseItem(_item.uniqueId, Count);
        HideSelf();
    }
}
