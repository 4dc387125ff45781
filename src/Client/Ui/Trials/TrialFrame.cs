using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Client.Ui.Trials;

/// <summary>A window with pages for tests: a normal page, one that the player may not open, and one that shows as a box.</summary>
public sealed class TrialFrame : FramePanel
{
    private const string FrameLayout = """
        <Window>
          <Image name="Frame" style="frame" size="400 300"><Button name="Tab" style="tab" active="false"><Text name="Text" /></Button><Button name="CloseBtn" style="close" /></Image>
          <Node name="Pages" /><Node name="Over" />
        </Window>
        """;

    private const string PageLayout = "<Node />";

    /// <summary>Registers the window and its pages, once for each world.</summary>
    public static void Prepare()
    {
        foreach (var type in (Type[])[typeof(TrialFrame), typeof(TrialPlainPage), typeof(TrialClosedPage), typeof(TrialUpperPage)])
        {
            var template = WindowLayout.Read(type.Name + ".xml", _ => type == typeof(TrialFrame) ? FrameLayout : PageLayout).Open(
                Node.CreateDormant(type.Name));
            template.SetLayerRecursively(GameLayer.Layer_UI);
            CacheObjects.PushCache($"{ResourceDefine.UIPath}{type.Name}.prefab".ToLowerInvariant(), template);
        }
    }
}

/// <summary>A frame without any page.</summary>
public sealed class TrialEmptyFrame : FramePanel;

[Page(typeof(TrialFrame), 1, "plain")]
public sealed class TrialPlainPage : Page;

[Page(typeof(TrialFrame), 2, "closed", Order = -1, TabName = "ClosedTab")]
public sealed class TrialClosedPage : Page
{
    protected internal override bool MayOpen(CRoleObject role) => false;
}

[Page(typeof(TrialFrame), 3, IsBox = true, NodePath = "Over/Upper")]
public sealed class TrialUpperPage : Page;
