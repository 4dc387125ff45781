/*
 * Provides the windows that a stage or test opens to exercise the window manager, one empty
 * subclass for each rule in a shared table. Prepare must run before they are opened: it registers
 * each rule and caches a template under the window's name. The hooks then append to the static
 * Notes, so the order of calls across all these windows can be read from one list. Opening lets a
 * caller run code inside a window's OnOpen, for example to open another window from there.
 */
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Client.Ui.Trials;

/// <summary>
/// A window for tests of the window manager. It shows its name and how often it was opened, and records the calls of its hooks.
/// </summary>
public abstract class TrialPanel : PanelLogic
{
    private const string Layout = """
        <Window>
          <Column name="Frame" style="frame" width="260" padding="16" spacing="6" stretches="true">
            <Text name="Title" style="heading" />
            <Text name="State" style="note" />
            <Button name="CloseBtn" style="button" height="36"><Text name="Text" style="label" at="fill">Close</Text></Button>
          </Column>
        </Window>
        """;

    /// <summary>
    /// The keys must equal the class names, since OnInit looks up panelName here. A new window
    /// needs both a class and an entry. The order matters too: it sets the place on the screen, and
    /// WindowsStage skips the first two names.
    /// </summary>
    private static readonly Dictionary<string, PanelRule> s_rules = new()
    {
        [nameof(TrialLow)] = new(UILayer.None),
        [nameof(TrialMain)] = new(UILayer.Bottom),
        [nameof(TrialPage)] = new(UILayer.Normal, PanelTraits.Navigates | PanelTraits.HidesMainCamera),
        [nameof(TrialOtherPage)] = new(UILayer.Normal, PanelTraits.Navigates | PanelTraits.HidesMainCamera | PanelTraits.StaysHidden),
        [nameof(TrialBox)] = new(UILayer.Top, PanelTraits.Navigates),
        [nameof(TrialOtherBox)] = new(UILayer.Top, PanelTraits.StaysHidden),
        [nameof(TrialNews)] = new(UILayer.Top, PanelTraits.Queues),
        [nameof(TrialOtherNews)] = new(UILayer.Top, PanelTraits.Queues),
        [nameof(TrialGuide)] = new(UILayer.Guide),
        [nameof(TrialPick)] = new(UILayer.SystemLockJoy),
        [nameof(TrialTip)] = new(UILayer.SystemTip),
        [nameof(TrialSystem)] = new(UILayer.System),
        [nameof(TrialUpper)] = new(UILayer.UpperSystem),
        [nameof(TrialCover)] = new(UILayer.Loading),
    };

    private int _openCount;

    public static IEnumerable<string> Names => s_rules.Keys;

    /// <summary>The hooks that were called in all of these windows, for example "TrialPage opened".</summary>
    public static List<string> Notes { get; } = [];

    /// <summary>Actions that run in the OnOpen of a window, by its name.</summary>
    public static Dictionary<string, Action<TrialPanel>> Opening { get; } = [];

    /// <summary>Registers the windows, once for each world.</summary>
    public static void Prepare()
    {
        // Notes and actions are static, so without clearing they would carry over from an earlier
        // world.
        Notes.Clear();
        Opening.Clear();
        foreach (var (name, rule) in s_rules)
        {
            PanelTable.Set(name, rule);
            // The reader ignores the file name it is given, so all windows share the one layout.
            var template = WindowLayout.Read(name + ".xml", _ => Layout).Open(Node.CreateDormant(name));
            template.SetLayerRecursively(GameLayer.Layer_UI);
            CacheObjects.PushCache($"{ResourceDefine.UIPath}{name}.prefab".ToLowerInvariant(), template);
        }
    }

    protected override void OnInit()
    {
        Note("made");
        Need<Text>("Title").Content = $"{panelName}, {Layer}";
        int index = s_rules.Keys.ToList().IndexOf(panelName);
        // Places the windows in rows of five, each a little lower than its left neighbour, so that
        // they overlap without hiding each other's titles. Index 7 is column 2 of row 1: x = -420
        // + 420 = 0, y = 190 - 130 - 48 = 12.
        Need("Frame").Area!.AnchoredPosition = new(-420 + index % 5 * 210, 190 - index / 5 * 130 - index % 5 * 24);
        BindButton("CloseBtn", OnClickClose);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Note("opened");
        ShowState(showParams);
        // Runs last, so "opened" is already noted before anything that the action causes.
        Opening.GetValueOrDefault(panelName)?.Invoke(this);
    }

    protected override void OnRefresh(params object?[] showParams)
    {
        Note("refreshed");
        ShowState(showParams);
    }

    protected override void OnHide() => Note("hidden");

    protected override void OnClose(bool forceClose) => Note("closed");

    private void Note(string hook) => Notes.Add($"{panelName} {hook}");

    /// <summary>
    /// OnRefresh comes here as well, so a refresh also raises the count. Opening with 5 and then
    /// refreshing with 7 shows "opened 2 times 7".
    /// </summary>
    private void ShowState(object?[] showParams) =>
        Need<Text>("State").Content = $"opened {++_openCount} times {string.Join(' ', showParams)}";
}

public sealed class TrialLow : TrialPanel;

public sealed class TrialMain : TrialPanel;

public sealed class TrialPage : TrialPanel;

public sealed class TrialOtherPage : TrialPanel;

public sealed class TrialBox : TrialPanel;

public sealed class TrialOtherBox : TrialPanel;

public sealed class TrialNews : TrialPanel;

public sealed class TrialOtherNews : TrialPanel;

public sealed class TrialGuide : TrialPanel;

public sealed class TrialPick : TrialPanel;

public sealed class TrialTip : TrialPanel;

public sealed class TrialSystem : TrialPanel;

public sealed class TrialUpper : TrialPanel;

public sealed class TrialCover : TrialPanel;
