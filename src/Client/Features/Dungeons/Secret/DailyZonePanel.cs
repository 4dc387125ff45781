/*
 * Fills the window of the daily dungeons, which switches between an overview of tiles and the
 * details of one kind. OnRole attaches the listeners and draws everything once; after that a
 * change in the dungeon records runs ShowZones, and a change of the card state or the trade silver
 * runs ShowPrice. Choose switches between the two views and keeps the selection in _chosenLevels,
 * so that a redraw returns to the same view. It hands the role's tier to ShowTier, whose sweep
 * buttons go through ConfirmSweep before SecretScenes gets the request.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The daily dungeons, one tile for each kind. Each can be entered or swept a few times a day.</summary>
public sealed class DailyZonePanel : PanelLogic
{
    private const string PicturePath = ResourceDefine.UITexPath + "Secret/";

    /// <summary>
    /// Holds the tile of each kind at the index that the kind has in SecretScenes.m_dailyZones.
    /// ShowDot gets nothing but an index, so it relies on this order.
    /// </summary>
    private readonly List<Node> _tiles = [];
    private SecretScenes _scenes = null!;
    /// <summary>
    /// The rows of the kind whose details are open, or null while the overview is shown.
    /// </summary>
    private List<SecretItemTpl>? _chosenLevels;

    private static RPTTreeNode? Dots =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.DailyRedPointTipper);

    /// <summary>Shows the details of a kind, if it is open.</summary>
    public void ShowKind(SceneMode mode) =>
        Choose(_scenes.cloneSceneRecordData.GetUnlockByType().ContainsKey(mode) ? SecretScenes.m_dailyZones[mode] : null);

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("DetailClose", () => Choose(null));
        BindButton("HelpBtn", () => Need("Help").Active = true);
        BindButton("HelpClose", () => Need("Help").Active = false);
        BindButton(Need<Button>("Help"), () => Need("Help").Active = false, ButtonAniType.none);
    }

    protected override Button FindEnterButton() => Need<Button>("EnterBtn");

    protected override void OnRole(CRoleObject role)
    {
        _scenes = role.Get<SecretScenes>();
        _scenes.cloneSceneRecordData.Changed.Add(this, _ => ShowZones());
        role.Changes(ObjPropDefine.ForeverCardState).Add(this, _ => ShowPrice(role));
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_TRADE_SILVER).Add(this, _ => ShowPrice(role));
        ShowPrice(role);
        ShowZones();
        // Comes after ShowZones because ShowDot drops a call for an index that has no tile yet.
        Dots?.SetPanelAction(ShowDot);
    }

    protected override void OnClose(bool forceClose)
    {
        // Takes back the action set in OnRole, so that the dots no longer call into the closed
        // window.
        Dots?.SetPanelAction(null);
        AwardCells.Recycle(Need("Awards"));
        AwardCells.Recycle(Need("NextAwards"));
    }

    private void ShowDot(int index, bool isRed)
    {
        if (index < _tiles.Count)
            _tiles[index].FindBelow("RedPoint")!.Active = isRed;
    }

    private void ShowZones()
    {
        var open = _scenes.cloneSceneRecordData.GetUnlockByType();
        foreach (var (index, (mode, levels)) in SecretScenes.m_dailyZones.Index())
        {
            // The template is copied once for a kind, and later redraws reuse the tile. As the
            // index rises by one per step, it equals the count exactly when the next tile is
            // missing.
            if (index == _tiles.Count)
                _tiles.Add(Need("Zone").Copy(Need("Zones")));
            ShowZone(_tiles[index], levels, open.GetValueOrDefault(mode));
        }
        // Redraws open details with the new records; if nothing is chosen, the overview stays.
        Choose(_chosenLevels);
    }

    private void ShowZone(Node tile, List<SecretItemTpl> levels, CloneSceneRecordItem? record)
    {
        // The first row stands for the whole kind: its picture, title, opening level and icon are
        // shown on the tile. The list must therefore have at least one row.
        var first = levels[0];
        tile.Active = true;
        BindImage(tile.FindBelow("Picture")!.GetComponent<Image>(), PicturePath + first.Photo);
        BindText(tile.FindBelow("Title")!.GetComponent<Text>(), $"DailyZone_{first.Name}_Title");
        // A kind without a record is closed to the player and gets a fixed text instead of a count
        // of runs.
        string left = record == null
            ? TextManager.GetUIString("DailyZonePanel_Closed")
            : UtilTools.FormatWith(TextManager.GetUIString("DailyZonePanel_Num"), FormatRunsLeft(record), record.maxTimes);
        // The text has already been looked up and coloured, so it must not be treated as a key
        // again.
        BindText(tile.FindBelow("Left")!.GetComponent<Text>(), left, translate: false);
        tile.FindBelow("Lock")!.Active = record == null;
        BindTextFormat(tile.FindBelow("OpenLevel")!.GetComponent<Text>(), "Secret_Open", first.MinLevel);
        // A click on a closed tile passes null, which leaves the overview as it is.
        BindButton(tile.GetComponent<Button>(), () => Choose(record == null ? null : levels), ButtonAniType.none);
        // The icon is that of the first award. If the list is empty or its first entry has no item
        // info, the icon isn't touched.
        if (AwardManager.ConvertToList(first.dropItems, bSort: false) is [{ itemInfo: { } item }, ..])
            BindImage(tile.FindBelow("Icon")!.GetComponent<Image>(), ResourceDefine.IconItemPath + item.strPhoto);
    }

    private static string FormatRunsLeft(CloneSceneRecordItem record) =>
        record.lastTimes < 1 ? LabelTool.RedString("0") : LabelTool.GreenString($"{record.lastTimes}");

    /// <summary>Shows the awards of a kind for the player's level, and those for a higher level; null returns to the overview.</summary>
    private void Choose(List<SecretItemTpl>? levels)
    {
        _chosenLevels = levels;
        Need("Detail").Active = levels != null;
        Need("Zones").Active = levels == null;
        if (levels == null)
            return;
        var current = _scenes.FindTier(levels);
        // Takes the first row above the role's level, which is the nearest tier only if the rows
        // are sorted by MinLevel. With rows for levels 30, 40 and 50, a role at level 42 gets 50,
        // and a role at level 50 gets null and sees TopTier. Without a role, the level counts as
        // 0.
        var next = levels.Find(row => row.MinLevel > (ObjectManager.mRole?.mLevel ?? 0));
        Need("NextTier").Active = next != null;
        Need("TopTier").Active = next == null;
        if (next != null)
            BindTextFormat(Need<Text>("NextTier"), "DailyZonePanel_NextAward", next.MinLevel);
        AwardCells.Show(Need("NextAwards"), next == null ? [] : AwardManager.ConvertToList(next.dropItems, bSort: false));
        // The runs left come from the last row of the kind that has a record, which can be another
        // row than the current tier. Without a tier or a record, ShowTier isn't called.
        if (current != null
            && levels.ConvertAll(row => _scenes.cloneSceneRecordData.GetValue(row.ID))
                .FindLast(static record => record != null) is { } record)
            ShowTier(current, record);
    }

    private void ShowTier(SecretItemTpl row, CloneSceneRecordItem record)
    {
        BindImage(Need<Image>("DetailPicture"), PicturePath + row.Photo2);
        BindText("DetailTitle", $"DailyZone_{row.Name}_Title");
        BindText("Desc", $"DailyZone_{row.Name}_Desc");
        BindTextFormat(Need<Text>("Level"), "DailyZonePanel_Level", row.MinLevel);
        BindTextFormat(Need<Text>("DetailLeft"), "DailyZonePanel_Num", FormatRunsLeft(record), record.maxTimes);
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList(row.dropItems, bSort: false));
        // All three buttons spend runs, so none can be used once the count is down to 0.
        foreach (string button in (string[])["EnterBtn", "SweepBtn", "SweepAllBtn"])
            Need<Button>(button).Usable = record.lastTimes > 0;
        BindButton(Need<Button>("EnterBtn"), () => SecretScenes.OnLogicRequestSecretSceneEnter(row.ID), coolTime: 2);
        BindButton(Need<Button>("SweepBtn"), () => ConfirmSweep(1, () => _scenes.SweepDaily(row.ID)));
        // The lambda reads lastTimes on the click, so the price in the question fits the runs left
        // at that moment.
        BindButton(Need<Button>("SweepAllBtn"), () => ConfirmSweep(record.lastTimes, () => _scenes.SweepDaily(row.ID, sweepsAll: true)));
    }

    /// <summary>
    /// Asks before sweeping; the request is sent from the callback that the message box gets.
    /// </summary>
    private void ConfirmSweep(int times, Action sweep)
    {
        // The price is for all the runs together: at 5 silver per sweep, 3 runs cost 15. A price
        // below 1 selects the text that names no amount.
        int price = _scenes.DailySweepPrice * times;
        CardsTipPanel.ShowMsgBox(
            TextManager.GetUIString("SweepTipPanel_Title"),
            price < 1
                ? TextManager.GetUIString("SweepTipPanel_Tip3")
                : UtilTools.FormatWith(TextManager.GetUIString("SweepTipPanel_Tip1"), price),
            TextManager.GetUIString("SweepTipPanel_Tip2"),
            sweep);
    }

    private void ShowPrice(CRoleObject role)
    {
        long silver = role.Get<Purse>().moneyData.MCTradeSilver;
        int price = _scenes.DailySweepPrice;
        // While sweeps are free, the player's silver is of no interest here and is hidden.
        Need("Silver").Active = price > 0;
        // Silver that just equals the price of one sweep is still green; it turns red below that.
        BindText(Need<Text>("Silver/Text"),
            silver < price ? LabelTool.RedString($"{silver:N0}") : LabelTool.GreenString($"{silver:N0}"), translate: false);
        if (price == 0)
            BindText("SweepCost", "DailyZonePanel_SweepTip2");
        else
            BindTextFormat(Need<Text>("SweepCost"), "DailyZonePanel_SweepTip", price);
    }
}
