/*
 * Lists titles by type beside an overview or a single title, and lets the player wear or remove
 * one. _types holds the choice and _showsOnlyOwned the filter; ShowTypes rebuilds the entries from
 * the filter, and Refresh draws dots, totals and rows from the choice. Commands go to the server
 * only, so the page changes when the title record or the worn-title property comes back changed.
 * Entries have to be rebuilt before a choice is restored, and Refresh comes last.
 */
using Orrin.Client.Features.Partners;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine.C2S_Title_Sub_Msg;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Achievements;

/// <summary>The titles that the player has or can get, and the attributes that the owned ones add.</summary>
[Page(typeof(AchievementPanel), AchievementPanel.AchieveTotalTab.TitleTab, "Deeds_Titles", Order = 2, NodePath = "TitleOfPlayerMiddle",
    RedDot = Kind.TitleRedPointTipper)]
public sealed class TitlePage : Page
{
    /// <summary>
    /// Title 0 stands for no single title. The entry of a main type has it too, so choosing one
    /// also shows the overview.
    /// </summary>
    private static readonly (int Main, int Title) s_overview = (0, 0);

    private FoldingList<(int Main, int Title)>? _types;
    private CRoleObject? _role;
    private bool _showsOnlyOwned;

    /// <summary>New titles first, then the other owned ones in the order in which the player got them. Missing ones follow.</summary>
    public static IEnumerable<TitleList> InDisplayOrder(
        IEnumerable<TitleList> titles, Func<int, (int State, long ReceivedAt)?> ownOf) => titles
        .OrderBy(title => ownOf(title.ID) is null)
        .ThenByDescending(title => ownOf(title.ID)?.State == StateOfNewTitle)
        .ThenBy(title => ownOf(title.ID)?.ReceivedAt ?? 0);

    private const int StateOfNewTitle = 1;

    private RecyclingList List => Need<RecyclingList>("ItemContainer");

    protected override void OnInit()
    {
        CreateRowPool<TitleCell>(Need("achievementTitle"));
        _types = new(this, Need<ScrollView>("Types"), Choose);
        BindToggle(Need<Toggle>("toggleGetted"), isOn =>
        {
            _showsOnlyOwned = isOn;
            // The list is cleared when the filter or the choice changes. OnChanged and an
            // unfiltered OnTitles redraw without this step.
            LoopScrollManager.Clear(List);
            ShowOwned();
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        role.Get<Merits>().titleRecordData.Changed.Add(this, OnTitles);
        role.Changes(ObjPropDefine.PropCurTitle).Add(this, OnChanged);
        ShowTypes();
        _types!.ChooseSilently(_types.Chosen);
        Refresh();
    }

    /// <summary>If the title is new, tells the server that the player has seen it.</summary>
    internal static void MarkAsSeen(int title, TitleRecordItem? own)
    {
        if (own is { stateTitle: StateOfNewTitle })
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TITLE, MSG2_CS_TITLE_OPERATE_CLEARNEW, title);
    }

    private void OnChanged<T>(T changed) => Refresh();

    /// <summary>A title may have been added or have expired.</summary>
    private void OnTitles<T>(T changed)
    {
        // Only with the filter on do the entries depend on which titles are owned. Otherwise new
        // dots and rows are enough.
        if (_showsOnlyOwned)
            ShowOwned();
        else
            Refresh();
    }

    private void ShowOwned()
    {
        ShowTypes();
        // The chosen title may have just left the entries, for instance an unowned one when the
        // filter is turned on. The page then falls back to the overview.
        if (!_types!.ChooseSilently(_types.Chosen))
            _types.ChooseSilently(s_overview);
        Refresh();
    }

    private void ShowTypes()
    {
        var owned = _role!.Get<Merits>().titleRecordData.GetAllData();
        // Types without a matching title are left out, except for the overview's type, which stays
        // so that ShowOwned has an entry to fall back to.
        _types!.Show(from main in (TemplateManager.GetTemplateData<TitleMainTypeData>()?.GetAll() ?? []).OrderBy(static main => main.ID)
            let titles = All()
                .Where(title => title.subType == main.ID && (!_showsOnlyOwned || owned.ContainsKey(title.ID)))
                .OrderBy(static title => title.Index).ToArray()
            where main.ID == s_overview.Main || titles.Length > 0
            select new FoldingEntry<(int, int)>((main.ID, 0), TextManager.GetUIString(main.nameText),
                [.. titles.Select(
                    static title => new FoldingEntry<(int, int)>((title.subType, title.ID), TextManager.GetUIString(title.nameText)))]));
    }

    private List<TitleList> All() => TemplateManager.GetTemplateData<TitleListData>()?.GetTitleListByNation(_role!.Nation) ?? [];

    private void Choose((int Main, int Title) choice)
    {
        // The row still says new during the Refresh below, so the dot stays until the server
        // changes the record and OnTitles runs.
        MarkAsSeen(choice.Title, _role?.Get<Merits>().titleRecordData.GetAllData().GetValueOrDefault(choice.Title));
        LoopScrollManager.Clear(List);
        Refresh();
    }

    private void Refresh()
    {
        if (_role?.Get<Merits>() is not { } merits)
            return;
        var titles = All();
        var owned = merits.titleRecordData.GetAllData();
        foreach (var title in titles)
            _types!.SetDot((title.subType, title.ID), owned.GetValueOrDefault(title.ID) is { stateTitle: StateOfNewTitle });

        int chosen = _types!.Chosen.Title;
        Need("mainTitleContent").Active = chosen == 0;
        if (chosen == 0)
        {
            // Counts only titles in the nation's list: two owned of 40 listed give 2/40, whatever
            // else the record holds.
            Need<Text>("txtProgressAll").Content = $"{titles.Count(title => owned.ContainsKey(title.ID))}/{titles.Count}";
            BindText(Need<Text>("Current"),
                TemplateManager.GetTemplateData<TitleListData>()?.Find(merits.mCurTitle)?.nameText ?? "TitleNoHave");
            // The sum starts from a new pack rather than one from a template. If combining yields
            // null, the sum so far is kept.
            var granted = titles
                .Where(title => owned.ContainsKey(title.ID))
                .Aggregate(new PropPackNew(), static (sum, title) => sum.CombinePack(PackOf(title)) ?? sum);
            Need<Text>("Granted").Content = granted.GetPropsList().Count == 0
                ? TextManager.GetUIString("TitleNoHave")
                : PartnerPanelLogic.AttributesOf(granted, 6, "   ");
        }

        // In the overview, an owned title 11 that is new comes before an older title 2 that has
        // been seen. Missing titles share the same sort keys and keep their order from the table,
        // because LINQ sorting is stable.
        List<TitleList> shown = chosen == 0
            ? [.. InDisplayOrder(titles.Where(title => !_showsOnlyOwned || owned.ContainsKey(title.ID)),
                id => owned.GetValueOrDefault(id) is { } own ? (own.stateTitle, own.timeGetTitle) : null)]
            : [.. titles.Where(title => title.ID == chosen)];
        Need("Empty").Active = shown.Count == 0;
        ShowRows<TitleCell>(List, shown.Count,
            (cell, index) => cell.Show(shown[index], owned.GetValueOrDefault(shown[index].ID), merits.mCurTitle));
    }

    internal static PropPackNew? PackOf(TitleList title) => TemplateManager.GetTemplateData<TitleBasePackData>()?.Find(title.packageID);
}

/// <summary>A row with a title: its attributes, how to get it, and how long it lasts.</summary>
[Layout("TitlePage/achievementTitle")]
public sealed class TitleCell : SubPanelLogic
{
    private const int Hour = 3600;
    private const int Day = 24 * Hour;

    /// <param name="own">Null if the player doesn't have the title.</param>
    public void Show(TitleList title, TitleRecordItem? own, int wornTitle)
    {
        Open();
        BindText(Need<Text>("titleName"), title.nameText);
        Need("titleName").Active = title.hasImageName == 0;
        Need("imgNameTitle").Active = title.hasImageName != 0;
        Need<UISprite>("imgNameTitle").spriteName = title.imageName;
        Need<Text>("ValueAddGroup").Content = PartnerPanelLogic.AttributesOf(TitlePage.PackOf(title), 3, "   ");
        BindText(Need<Text>("txtConditionGet"), title.condString);

        var time = Need<Text>("txtLastTime");
        // Rows come from a pool, so this text may still have a countdown from the title it showed
        // before, which would overwrite the new content.
        CountDown.Stop(time);
        // An owned title with an end time counts down to it. A missing one shows its full duration
        // from limitTime, which is in hours: 72 gives 3 days. The rest, including owned titles
        // without an end time, show LimitTimeStr or the text for unlimited titles.
        if (own is { timeTitle: > 0 })
            CountDown.Until(time, own.timeTitle, static remaining => GetDayHourMinFromSec(remaining));
        else
            time.Content = own is null && title.limitTime > 0 ? GetDayHourMinFromSec(title.limitTime * Hour)
                : TextManager.GetUIString(title.LimitTimeStr.Length > 0 ? title.LimitTimeStr : "TitleTimeForever") ?? "";

        bool isWorn = title.ID == wornTitle;
        Need("EquipBtn").Active = own is not null;
        Need("NoGetBtn").Active = own is null;
        BindText(Need<Text>("EquipBtn/Text"), isWorn ? "TitleOfPlayerMiddle_UnloadBtnText" : "TitleOfPlayerMiddle_LoadBtnText");
        // The handler keeps the isWorn of this drawing. A change of the worn title runs Refresh,
        // which calls Show again and binds a handler with the new state.
        BindButton(Need<Button>("EquipBtn"), () =>
        {
            TitlePage.MarkAsSeen(title.ID, own);
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TITLE,
                isWorn ? MSG2_CS_TITLE_OPERATE_REMOVE : MSG2_CS_TITLE_OPERATE_USE, title.ID);
        });
    }

    /// <summary>
    /// Whole units only, with the rest dropped: 93,784 seconds give 1 day, 2 hours and 3 minutes,
    /// and anything under a minute gives three zeros.
    /// </summary>
    public static string GetDayHourMinFromSec(long sec) =>
        UtilTools.FormatWith(TextManager.GetUIString("TitleTimeLast"), sec / Day, sec % Day / Hour, sec % Hour / 60);
}
