using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Client.Ui.Trials;

/// <summary>A window of pages to try them with: a plain one, one that is closed to the player, and one that lies over the others.</summary>
public sealed class TrialFrame : FramePanel
{
    private const string Frame = """
        <Window>
          <Image name="Frame" style="frame" size="400 300"><Button name="Tab" style="tab" active="false"><Text name="Text" /></Button><Button name="CloseBtn" style="close" /></Image>
          <Node name="Pages" /><Node name="Over" />
        </Window>
        """;

    private const string Page = "<Node />";

    /// <summary>Makes them known to the game, once for each world.</summary>
    public static void Prepare()
    {
        foreach (var type in (Type[])[typeof(TrialFrame), typeof(TrialPlainPage), typeof(TrialClosedPage), typeof(TrialUpperPage)])
        {
            var template = WindowLayout.Read(type.Name + ".xml", _ => type == typeof(TrialFrame) ? Frame : Page).Open(
                Node.CreateDormant(type.Name));
            template.SetLayerRecursively(GameLayer.Layer_UI);
            CacheObjects.PushCache($"{ResourceDefine.UIPath}{type.Name}.prefab".ToLowerInvariant(), template);
        }
    }
}

/// <summary>No feature has a page for it.</summary>
public sealed class TrialEmptyFrame : FramePanel;

[Page(typeof(TrialFrame), 1, "plain")]
public sealed class TrialPlainPage : Page;

[Page(typeof(TrialFrame), 2, "closed", Order = -1, Tab = "ClosedTab")]
public sealed class TrialClosedPage : Page
{
    protected internal override bool MayOpen(CRoleObject role) => false;
}

[Page(typeof(TrialFrame), 3, IsOver = true, At = "Over/Upper")]
public sealed class TrialUpperPage : Page;
