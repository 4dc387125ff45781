/*
 * Offers a choice of gifts or shows the one received, depending on the category passed to Show.
 * OnInit must have created _gifts first. Show then fills the cells through ShowGift, whose toggles
 * write the choice to _curType, and SendBtn sends that value. WaitBtn only hides the window: the
 * gift stays in Citizenship, so the window can be opened for it again.
 */
using Orrin.Client.Features.Character;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>An official selects a gift for all others of the nation, or the player receives one.</summary>
public sealed class CampRewardPanel : PanelLogic
{
    private NodeCopies _gifts = null!;

    /// <summary>The selected gift, a row of the table "CampGift".</summary>
    private int _curType;

    [OpenWith]
    public void Show(Citizenship.CampGift gift)
    {
        bool isGiven = gift.Category == CampGiftCategory.CAMP_GIFT_CATEGORY_ACCEPT;
        Need<Text>("Title").Content = TextManager.GetUIString($"CampRewardPanel_Title{(int)gift.Category}");
        Need<Text>("Desc").Content = UtilTools.FormatWith(
            TextManager.GetUIString($"CampRewardPanel_Desc{(int)gift.Category}"), Text.Escape(gift.Giver));
        Need("SendBtn").Active = Need("WaitBtn").Active = !isGiven;
        Need("ReceiveBtn").Active = isGiven;
        // Takes the items of the previous gift out of the cells before these are filled again, or
        // old items would stay beside the new ones.
        TakeBack();
        List<CampGiftTpl> rows =
            [.. TemplateManager.GetTemplateData<CampGiftData>()?.GetAll().Where(row => !isGiven || row.ID == gift.Id) ?? []];
        // Preselects the first row, and must come before _gifts.Show because ShowGift compares the
        // row's ID with it. Without rows it is 0.
        _curType = rows.FirstOrDefault()?.ID ?? 0;
        _gifts.Show(rows, (cell, row) => ShowGift(cell, row, isChoice: !isGiven));
    }

    protected override void OnInit()
    {
        _gifts = new(Need("GiftRow"), Need("Gifts"));
        foreach (string button in (string[])["Shade", "CloseBtn", "WaitBtn"])
            BindButton(Need<Button>(button), HideSelf, button == "Shade" ? ButtonAniType.none : ButtonAniType.shake);
        BindButton("SendBtn", () =>
        {
            Citizenship.OnLogicSendCampGift(_curType);
            HideSelf();
        });
        BindButton("ReceiveBtn", () =>
        {
            Citizenship.OnLogicAcceptCampGift();
            HideSelf();
        });
    }

    protected override void OnClose(bool forceClose) => TakeBack();

    private void ShowGift(Node cell, CampGiftTpl row, bool isChoice)
    {
        List<PackDataViewBaseItem> items = AwardManager.ConvertToList(row.Items);
        cell.Find("Name")!.GetComponent<Text>()!.Content = items is [{ itemInfo: { } item }, ..] ? UtilsProp.GetColorName(item) : "";
        var toggle = cell.GetComponent<Toggle>()!;
        toggle.Group = Need<ToggleGroup>("Gifts");
        toggle.SetSilently(isChoice && row.ID == _curType);
        BindToggle(toggle, isOn =>
        {
            // The toggle that loses the selection reports too, with isOn false; acting on that
            // could overwrite the new choice with the old one.
            if (isOn)
                _curType = row.ID;
        });

        // A click on the item also selects the gift.
        foreach (var reward in items)
            UIManager.CreateNormalItem(reward.itemInfo, reward.StackNumber, isChoice ? () => toggle.IsOn = true : null, tip: true).OrNull()
                ?.AddTo(cell.Find("Cell")!);
    }

    private void TakeBack()
    {
        foreach (Node cell in _gifts.All)
            AwardCells.Recycle(cell.Find("Cell")!);
    }
}
