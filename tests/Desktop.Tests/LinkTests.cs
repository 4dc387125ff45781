using System.Linq;
using System.Reflection;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Developer;

namespace Orrin.Desktop.Tests;

/// <summary>Tables lead the player to functions of the game.</summary>
public sealed class LinkTests : PlayedGame
{
    private const string Anything = "Item1010003";

    /// <summary>What links must say whose numbers aren't tabs.</summary>
    private static readonly Dictionary<string, string> s_samples = new() { ["Transfer"] = "12", ["TeamWanted"] = "9" };

    public LinkTests() : base("links")
    {
    }

    [Fact]
    public void Every_link_leads_somewhere_or_says_why_not()
    {
        EnterWithAllFunctions();
        var links = TemplateManager.GetTemplateData<LinkData>()!.GetAll();
        var doors = TemplateManager.GetTemplateData<FuncRecData>()!.GetAll();
        List<string> silent = [], vain = [];
        foreach (string key in doors.Select(static door => door.UIPanel).Concat(LinkTarget.All.Keys).Distinct().Except(["Empty"]).ToArray())
        {
            UIManager.HideAllPanelAboveNormal(false);
            FindRoadTool.BreakAutoMove();
            _player.Watch(3);
            var before = Seen();
            string[] names = [.. doors.Where(door => door.UIPanel == key).Select(static door => door.ID)];
            string said = s_samples.GetValueOrDefault(key) ?? links.FirstOrDefault(link => names.Contains(link.UIPanel))?.Params ?? "0";
            ObjectManager.mRole!.GoToEvent(null, key, Anything, said);
            _player.Watch(1);
            string news = string.Join(", ", Seen().Except(before));
            _player.Photograph(key);
            PlayerMainPanel.Get<TransferBar>()!.CancleTransferSlider(false);
            if (news.Length == 0)
                silent.Add(key);

            // A window that opens asks only for what there is, or the server would have to let such questions end in silence.
            if (news.Contains(TextManager.GetSysString("sys_in_vain")!))
                vain.Add(key);
        }
        Assert.Empty(silent);
        Assert.Empty(vain);
    }

    /// <summary>A page asks by itself for what it shows. When that is nothing new, the player has pressed nothing that failed.</summary>
    [Fact]
    public void No_page_that_opens_again_tells_that_something_cannot_be_done()
    {
        EnterWithAllFunctions();
        List<string> vain = [];
        foreach (var frame in typeof(FramePanel).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(FramePanel))))
        {
            foreach (string page in PagesOf(frame).SelectMany(static page => (string[])[page, page]).ToArray())
            {
                UIManager.HideAllPanelAboveNormal(false);
                ObjectManager.mRole!.GoToEvent(null, frame.Name, Anything, page);
                _player.Watch(1);
                if (Seen().Contains($"\"{TextManager.GetSysString("sys_in_vain")}\""))
                    vain.Add($"{frame.Name} {page}");
            }
        }
        Assert.Empty(vain);
    }

    /// <summary>As links name them, with those that stand in others.</summary>
    private static IEnumerable<string> PagesOf(Type frame) =>
        from page in frame.Assembly.GetTypes()
        from about in page.GetCustomAttributes<PageAttribute>()
        where about.Frame == frame
        from path in PagesOf(page).Select(inner => $"{about.Number}:{inner}").Prepend($"{about.Number}")
        select path;

    private void EnterWithAllFunctions()
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
        new DeveloperConsole(_services.Game).Execute("level 60");
        _player.Watch(4);
        foreach (var function in ObjectManager.mRole!.Get<Functions>().allFuncActivityMap.Values)
            function.bUnlock = true;
    }

    /// <summary>The windows that show, the remarks, and whether the role is on its way.</summary>
    private static HashSet<string> Seen()
    {
        List<Text> texts = [];
        UIManager.GetPanelScript<SystemText>()!.Node.GetComponentsBelow(texts);
        return
        [
            .. UIManager.panelMap.Values.Where(static panel => panel != null && panel.IsShow()).Select(static panel => panel.panelName),
            .. texts.Where(static text => text.IsLive).Select(static text => $"\"{text.Content}\""),
            .. FindRoadTool.isAutoMoving ? (string[])["sets out"] : [],
            .. UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow("TransferSlider")!.Active ? (string[])["is carried"] : [],
        ];
    }
}
