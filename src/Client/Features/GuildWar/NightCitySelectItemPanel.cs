/*
 * Lists the configured items with their counts in the bag, and lets the player use them or compose
 * missing ones. OnRole asks for the count of recover quests, and the answer sets _isMax, which
 * UseItem checks before it sends anything. A change in the bag redraws the rows, but only while
 * the panel is shown.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Guild;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The items that start a hunt in the night city for the player's guild, up to a daily limit.</summary>
public sealed class NightCitySelectItemPanel : PanelLogic
{
    private NodeCopies? _items;
    /// <summary>
    /// Written by OnTaskInfoReceive alone, so it reflects the last count that the server sent.
    /// </summary>
    private bool _isMax;

    private static PackageDataView Bag => Instance.Get<PackageDataView>()!;

    protected override void OnInit()
    {
        _items = new(Need("Item"), Need("Items"));
        BindButton("CloseBtn", HideSelf);
        Bag.Changed.Add(this, _ => ShowAllSelectItem());
    }

    protected override void OnRole(CRoleObject role)
    {
        // The handler is added before the request, so that the answer can't be missed.
        role.Get<QuestLog>().taskInfoCallBack.Add(this, OnTaskInfoReceive);
        QuestLog.OnLogicRequestDetialInfo(TaskType.Type.QUEST_TYPE_RECOVER);
        ShowAllSelectItem();
    }

    protected override void OnClose(bool forceClose)
    {
        // The cells inside the rows come from AwardCells and are handed back when the panel
        // closes.
        foreach (var row in _items!.All)
            AwardCells.Recycle(row.Find("Cell")!);
    }

    private void ShowAllSelectItem()
    {
        // The bag can change while the panel is hidden, and drawing is skipped then. IDs for which
        // no item is found drop out through OfType.
        if (IsShow())
            _items!.Show([.. GameConfigManager.GetStrVal("NightCitySelectItems").Split(',')
                .Select(static id => UtilsProp.GetItemInfo(id, 0)).OfType<ItemInfo>()], ShowSingleInfo);
    }

    private void ShowSingleInfo(Node row, ItemInfo item)
    {
        var bag = ObjectManager.mRole!.Get<Character.Bag>();
        int count = bag.GetItemCountByItemId(item.strID);
        row.Find("Name")!.GetComponent<Text>()!.Content = UtilsProp.GetColorName(item);
        // A row may still hold the cell of an earlier drawing. It is handed back first, so that
        // the new one doesn't land beside it.
        AwardCells.Recycle(row.Find("Cell")!);
        NormalItem? cell = null;
        NormalItem.Show(ref cell, row.Find("Cell")!, new() { itemInfo = item, num = count, showLink = true, bEnough = count > 0 });
        var recipe = TemplateManager.GetTemplateData<ItemComposeData>()?.GetAll().FirstOrDefault(mix => mix.ID == item.strID);
        row.Find("Mix")!.Active = recipe != null;
        // One piece of the ingredient is enough to enable the button. Items without a recipe have
        // it hidden, so the click handler below can rely on the recipe.
        row.Find("Mix")!.GetComponent<Button>()!.Usable = recipe != null && bag.GetItemCountByItemId(recipe.ConsumeItem) > 0;
        BindButton(row.Find("Mix")!.GetComponent<Button>(), () => ComposeLinks.Show(recipe!.ConsumeItem));
        row.Find("Use")!.GetComponent<Button>()!.Usable = count > 0;
        BindButton(row.Find("Use")!.GetComponent<Button>(), () => UseItem(item));
    }

    private void UseItem(ItemInfo item)
    {
        if (_isMax)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("NightCitySelectItemPanel_TaskMax")!);
            return;
        }
        // Using needs the unique ID of a stack, not the item's ID, so the first stack found is
        // taken. With none in the bag the click has no effect.
        if (Bag.GetListByItemId(item.strID) is not [var first, ..])
            return;
        if (ObjectManager.mRole!.mLevel < item.iLimitLevel)
            SystemText.ShowNoneSystemText(TextManager.GetString("ItemTipPanel_UseTip")!);
        else if (ObjectManager.mRole.IsJionGuild())
            Character.Bag.OnLogicUseItem(first.uniqueId, 1);
        else
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("NightCitySelectItemPanel_GuildTip"),
                style: PromptType.Style.CANCEL_OK, funOk: static _ => UIManager.CreatePanel<GuildListPanel>());
        // Reached after use, after the level notice and after the guild prompt. The returns above
        // keep the panel open.
        HideSelf();
    }

    private void OnTaskInfoReceive(QuestLog.QuestCount count)
    {
        if (count.Type != TaskType.Type.QUEST_TYPE_RECOVER)
            return;
        // 2 of 5 leaves the items usable, 5 of 5 blocks them. Counts of other quest types are
        // ignored above, as they share this callback.
        _isMax = count.Done >= count.Total;
        Need<Text>("Progress").Content = UtilTools.FormatWith("{0}/{1}", count.Done, count.Total);
    }
}
