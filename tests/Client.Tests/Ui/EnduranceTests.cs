/*
 * Opens and closes each listed window hundreds of times and checks that scripts, nodes and drawing
 * resources don't pile up. The test first runs a few rounds to reach a steady state, counts what
 * exists, runs the long series and counts again. OpenAndClose returns only weak references to the
 * closed scripts, so the test itself keeps none of them alive. FreeUnusedMemory must run before
 * each count, because leftovers may still await a timer or the garbage collector.
 */
using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Gallery;
using Orrin.Client.Ui.Trials;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tests.Drawing;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Ui;

public sealed class EnduranceTests : PanelFixture
{
    private const int Repetitions = 500;

    /// <summary>
    /// Each key must be the exact name of the panel that its action opens. The test uses it to find
    /// the layout under UIPath, to look up the script and to close the window.
    /// </summary>
    private static readonly Dictionary<string, Action> s_windows = new()
    {
        [nameof(SystemPrompt)] = () => SystemPrompt.ShowMsgBox("title", "question", PromptType.Style.CANCEL_OK, limitTimeToClose: 9),
        [nameof(CountDownPrompt)] = () => CountDownPrompt.ShowMsgBox("title", "question", 9, style: PromptType.Style.CANCEL_OK),
        [nameof(SystemInputPrompt)] = () => SystemInputPrompt.ShowIntInput("title", "number", maxNum: 9),
        [nameof(NumInputPanel)] = () => NumInputPanel.ShowInputPanel(1, 9, _ => { }),
        [nameof(SystemHintPrompt)] = () => UIManager.CreatePanel<SystemHintPrompt>(true, "zone"),
        [nameof(SystemTips)] = () => UIManager.CreatePanel<SystemTips>(true, "title", "text"),
        [nameof(HelpPromotePanel)] = () => UIManager.CreatePanel<HelpPromotePanel>(help => help.ShowHelp("key")),
        [nameof(LoadingPanel)] = () => UIManager.CreatePanel<LoadingPanel>(),
        [nameof(UILoadingPanel)] = () => UIManager.OpenUILoadingPanel("text", 9),
        [nameof(GalleryPanel)] = () => UIManager.CreatePanel<GalleryPanel>(),
        [nameof(TrialPage)] = () => UIManager.CreatePanel<TrialPage>(),
        [nameof(SystemText)] = () =>
        {
            // The window alone would show little, so each kind of message is requested as well and
            // has to be cleaned up with it.
            UIManager.CreatePanel<SystemText>();
            SystemText.AddBroadcast("line");
            SystemText.ShowNoneSystemText("banner", true);
            SystemText.ShowMsgTips("tip");
            SystemText.ShowBattleAbility(1, 2);
        },
    };

    public static TheoryData<string> Windows => [.. s_windows.Keys];

    /// <summary>A timer, listener, tween or pool that still refers to a closed window would keep it in memory.</summary>
    [Theory]
    [MemberData(nameof(Windows))]
    public void OpeningAndClosingLeavesNothingBehind(string name)
    {
        using var device = new CountingDevice();
        using var painter = new Painter(device, World);
        // Keeps the layout from being read again each time.
        ResourceManagerEx.LoadRes(ResourceDefine.UIPath + name, null, LoadedWeight.High, TYPERES.ETE_PREFAB);
        // Whatever is created once at the first use belongs in the baseline and must not look like
        // a leak.
        OpenAndClose(name, 5);
        FreeUnusedMemory();
        int nodes = CountNodes(World.TopNodes), resources = CountResources(device);
        var closed = OpenAndClose(name, Repetitions);
        FreeUnusedMemory();

        Assert.InRange(closed.Count(panel => panel.IsAlive), 0, 2);
        Assert.Equal(nodes, CountNodes(World.TopNodes));
        // The limit allows 500 / 20 = 25 extra resources, whereas one leaked resource per opening
        // would add 500. Nodes, in contrast, must match exactly.
        Assert.InRange(CountResources(device), 0, resources + Repetitions / 20);
    }

    private static int CountResources(CountingDevice device) => Enum.GetValues<ResourceKind>().Sum(device.Count);

    private static int CountNodes(NodeChildren nodes)
    {
        int count = 0;
        foreach (var node in nodes)
            count += 1 + CountNodes(node.Children);
        return count;
    }

    private void FreeUnusedMemory()
    {
        FinishLoading();
        Wait(2);
        Instance.Get<Game>()!.PerTimerCounter.Tick(1);
        // An object with a finalizer survives the first collection. The second one can free it
        // after its finalizer has run.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Wait(0.1);
    }

    /// <summary>
    /// Inlining could leave a script in a local of the calling test, where the garbage collector
    /// would still find it.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private List<WeakReference> OpenAndClose(string name, int times)
    {
        var closed = new List<WeakReference>();
        for (int i = 0; i < times; i++)
        {
            s_windows[name]();
            // Some windows appear only after their layout has loaded. The script must exist before
            // the next lines refer to it.
            if (!UIManager.HasPanel(name))
                FinishLoading();
            World.Step(0.02);
            closed.Add(new(UIManager.GetPanelScript(name)));
            UIManager.HidePanel(UIManager.GetPanelScript(name));
            World.Step(0.02);
        }

        Assert.False(UIManager.HasPanel(name));
        return closed;
    }
}
