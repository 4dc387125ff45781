/*
 * Lists functions with their lock and award state, and shows the description and awards of the
 * selected one. OnOpen stores the function passed in, OnRole picks one if none was passed and
 * subscribes to changes, and RefreshFuncMap updates the list and redraws the selection through
 * Show. A click on an entry also goes through Show, which keeps _selectFAT, the highlight and the
 * award button in step.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Shows functions that are unlocked or will be, with their descriptions and awards.</summary>
public sealed class FuncActivityMapPanel : PanelLogic
{
    /// <summary>
    /// Keyed by function ID. Entries are added but not removed here, so a refresh reuses a node
    /// instead of copying a second one.
    /// </summary>
    private readonly Dictionary<int, Node> _entries = [];
    private FuncActivityTpl? _selectFAT;

    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        // Reads _selectFAT at the click, not at binding, so the award asked for belongs to the
        // function selected last.
        BindButton(Need<Button>("GetBtn"), () => Functions.GetFuncActivityAward(_selectFAT!.ActivityFunction), coolTime: 1);
    }

    /// <param name="showParams">The function to show. Without one, the window chooses.</param>
    protected override void OnOpen(params object?[] showParams) =>
        _selectFAT = showParams is [FuncActivityTpl function, ..] ? function : null;

    protected override void OnRole(CRoleObject role)
    {
        var functions = role.Get<Functions>();
        functions.Changed.Add(this, _ => RefreshFuncMap(functions));
        // A function stored by OnOpen wins, then nextFa, then the last one in the notice list. If
        // there is none, the selection stays null and no details are drawn.
        _selectFAT ??= functions.nextFa ?? functions.GetNeedNoticeFuncActivitys().LastOrDefault();
        RefreshFuncMap(functions);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("ItemPoint"));

    protected override Button? FindEnterButton() => Need("GetBtn").Active ? Need<Button>("GetBtn") : null;

    private static string ConditionOf(FuncActivityTpl function) => function.Type == 0
        ? TextManager.GetUIString("FuncActivity_Condition02") ?? ""
        : UtilTools.FormatWith(TextManager.GetUIString("FuncActivity_Condition01"), function.Value);

    private static string IconOf(FuncActivityTpl function) =>
        TemplateManager.GetTemplateData<FuncRecData>()?.Find(function.FuncRes)?.IconName ?? "";

    private void RefreshFuncMap(Functions functions)
    {
        foreach (var function in functions.GetNeedNoticeFuncActivitys())
        {
            if (!_entries.TryGetValue(function.ID, out var entry))
                _entries[function.ID] = entry = AddEntry(function);
            entry.FindChild("Reached")!.Active = function.bUnlock && !function.bAward;
            entry.FindChild("Award")!.Active = function.bAward;
            entry.FindChild("Locked")!.Active = !function.bUnlock;
        }

        // The details depend on the same flags as the entries, so they are redrawn as well.
        if (_selectFAT != null)
            Show(_selectFAT);
    }

    private Node AddEntry(FuncActivityTpl function)
    {
        var entry = Need("Goal").Copy(Need("Container"));
        entry.Active = true;
        entry.FindChild("Icon")!.GetComponent<UISprite>()!.spriteName = IconOf(function);
        entry.FindChild("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(function.FuncName) ?? "";
        entry.FindChild("OpenLevel")!.GetComponent<Text>()!.Content = ConditionOf(function);
        BindButton(entry.GetComponent<Button>(), () => Show(function), ButtonAniType.none);
        return entry;
    }

    private void Show(FuncActivityTpl function)
    {
        _selectFAT = function;
        foreach (var (id, entry) in _entries)
            entry.FindChild("SpecFlag")!.Active = id == function.ID;
        Need<UISprite>("FuncImg").spriteName = IconOf(function);
        BindText("FuncName", function.FuncName);
        BindText("FuncDesc", function.FuncIntro);
        AwardCells.Show(Need("ItemPoint"), AwardManager.ConvertToList(function.FuncUnlcokAward));
        // Counts the cells, so it has to come after AwardCells.Show has filled ItemPoint.
        Need("Reward").Active = Need("ItemPoint").ChildCount > 0;
        Need("GetBtn").Active = function is { bUnlock: true, bAward: true };
        Need("GotText").Active = !Need("GetBtn").Active;
        // Visible only while the button is hidden, and tells why: an unlocked function gets
        // Award02, a locked one its unlock condition.
        Need<Text>("GotText").Content = function.bUnlock ? TextManager.GetUIString("FuncActivity_Award02") ?? "" : ConditionOf(function);
    }
}
