/*
 * Sets up one button from an action name and an item. The name is looked up in the link table
 * first and then among the built-in actions; a link leads to a function's window through the role,
 * while an action runs directly on the item. Both end in Show, the one place that makes the button
 * visible.
 */
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>
/// A button in an item's tip: an action, or a link to where the item is used. Hidden if it has no use when the tip opens.
/// </summary>
[Layout("ItemTipPanel/TipBG/Tab/SourceBtn")]
public sealed class ItemButton : SubPanelLogic
{
    private const string GemMountTab = "2";

    /// <summary>
    /// Label key, sound index and handler by action name. A link with the same name takes
    /// precedence over an entry here.
    /// </summary>
    private static readonly Dictionary<string, (string Label, int Sound, Action<PackDataViewBaseItem> Run)> s_actions = new()
    {
        ["use"] = ("ItemTipPanel_Use", 0, ShowTip.UseItem),
        ["muse"] = ("ItemTipPanel_Muse", 118, UseSeveral),
        ["sell"] = ("ItemTipPanel_Sell2", 0, ShowTip.SellItem),
        ["show"] = ("ItemTipPanel_Show", 118, ShowTip.ShowItem),
        ["dress"] = ("EquipTipPanel_Dress", 118, ShowTip.DressEquipment),
        ["undress"] = ("EquipTipPanel_Undress", 118, ShowTip.UndressEquipment),
        ["improve"] = ("EquipTipPanel_Improve", 118, Improve),
    };

    protected override void OnOpen(params object?[] args)
    {
        // Hidden first, so that every early exit leaves it hidden: wrong arguments, an unknown
        // action, a sale at price 0 or a link without use.
        Node.Active = false;
        if (args is not [string action, PackDataViewBaseItem item] || (action == "sell" && item.itemInfo is { iSellPrice: 0 }))
            return;
        if (TemplateManager.GetTemplateData<LinkData>()?.Find(action) is { } link)
            ShowLink(link, item);
        else if (s_actions.TryGetValue(action, out var known))
            Show(known.Label, () => known.Run(item), ButtonAniType.shake, known.Sound);
    }

    private static void UseSeveral(PackDataViewBaseItem item)
    {
        ObjectManager.mRole?.HideTip(true);
        UIManager.CreatePanel<MUsePanel>(window => window.MUseItem(item));
    }

    private static void Improve(PackDataViewBaseItem piece)
    {
        ObjectManager.mRole?.HideTip(true);
        UIManager.CreatePanel<CharacterMainPanel>(window => window.OnClickEquip(piece.index));
    }

    private void ShowLink(LinkTpl link, PackDataViewBaseItem item)
    {
        // The link's UIPanel is the key of a function row, and that row names the window to open.
        if (ObjectManager.mRole is not { } role || TemplateManager.GetTemplateData<FuncRecData>()?.Find(link.UIPanel) is not { } function
            || !IsUseful(role, function, link, item))
            return;
        Show(link.Des, () => role.GoToEvent(null, function.UIPanel, item.itemInfo!.strID, link.Params), ButtonAniType.none);
    }

    /// <summary>
    /// The order of the cases matters. The two dungeon windows need only a record of their scene
    /// and skip the function checks; all later cases rely on those checks having passed.
    /// </summary>
    private static bool IsUseful(CRoleObject role, FuncRecTpl function, LinkTpl link, PackDataViewBaseItem item) => function.UIPanel switch
    {
        "SecretCloneEnterPanel" or "DailyZonePanel" =>
            role.Get<SecretScenes>().cloneSceneRecordData.QueryCloneSceneDataBySceneID(TemplateUtilTools.IntParse(link.Params)) is not null,
        _ when !Functions.HasWindow(function) || !role.Get<Functions>().CheckFuncActivity(function.ID, false) => false,
        "ComposePanel" => !role.Get<Gems>().GetRidOfItem(item),
        "AuctionPanel" => item.bTrade,
        "EquipPanel" when link.Params == GemMountTab => item.itemInfo is not JewelItemInfo gem || role.mLevel >= gem.iUpLevel,
        _ => true,
    };

    /// <summary>
    /// Links pass no sound and so get the default, while built-in actions pass their own.
    /// </summary>
    private void Show(string label, Action action, ButtonAniType press, int sound = 118)
    {
        Need<Text>("Text").Content = TextManager.GetString(label);
        BindButton(Node.GetComponent<Button>(), action, press, soundIndex: sound);
        Node.Active = true;
    }
}
