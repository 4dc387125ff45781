/*
 * Follows links by calling GoToEvent on the role of a running game and judges the outcome by what
 * the screen then shows. Both tests first call EnterWithAllFunctions, which brings a role of level
 * 60 into the world with its functions unlocked. One test compares two results of ReadScreen,
 * taken before and after a link, and the other looks for the text about a vain request after it
 * opens pages found by PagesOf. Failures are gathered in lists and asserted after the loops, so
 * one run names all keys or pages that failed.
 */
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

/// <summary>Links in tables, which lead the player to functions of the game.</summary>
public sealed class LinkTests : GameFixture
{
    private const string AnyItem = "Item1010003";

    /// <summary>The parameters of links to a scene and to an activity.</summary>
    private static readonly Dictionary<string, string> s_parameters = new() { ["Transfer"] = "12", ["TeamWanted"] = "9" };

    public LinkTests() : base("links")
    {
    }

    [Fact]
    public void EveryLinkHasAnEffectOrShowsAMessage()
    {
        EnterWithAllFunctions();
        var links = TemplateManager.GetTemplateData<LinkData>()!.GetAll();
        var functions = TemplateManager.GetTemplateData<FuncRecData>()!.GetAll();
        List<string> withoutEffect = [], failed = [];
        // The keys are the panels of the function table together with those of LinkTarget, each
        // once. The array is complete before the first link is followed, so the loop doesn't read
        // the tables while the game runs.
        foreach (string key in functions.Select(static function => function.UIPanel).Concat(LinkTarget.All.Keys).Distinct()
            .Except(["Empty"]).ToArray())
        {
            // Each key needs a quiet screen. A window or a walk left by the key before would
            // already be in the first reading, and the same effect would then count as no change.
            UIManager.HideAllPanelAboveNormal(false);
            FindRoadTool.BreakAutoMove();
            _player.Wait(3);
            var before = ReadScreen();
            string[] names = [.. functions.Where(function => function.UIPanel == key).Select(static function => function.ID)];
            // A fixed parameter wins, so "Transfer" gets "12". Otherwise the first link to a
            // function that opens this panel lends its own, and without such a link, or if it has
            // none, "0" is used.
            string parameters = s_parameters.GetValueOrDefault(key)
                ?? links.FirstOrDefault(link => names.Contains(link.UIPanel))?.Params ?? "0";
            ObjectManager.mRole!.GoToEvent(null, key, AnyItem, parameters);
            _player.Wait(1);
            // Only additions count. If the screen had A and B and now has B and "walks", the
            // result is "walks", and the loss of A goes unnoticed.
            string changes = string.Join(", ", ReadScreen().Except(before));
            _player.TakeScreenshot(key);
            // The screen has been read by now, so the transfer can be cancelled before it disturbs
            // the next key.
            PlayerMainPanel.Get<TransferBar>()!.CancleTransferSlider(false);
            if (changes.Length == 0)
                withoutEffect.Add(key);

            // This text means that a request was in vain. Following a link must not cause it.
            if (changes.Contains(TextManager.GetSysString("sys_in_vain")!))
                failed.Add(key);
        }
        Assert.Empty(withoutEffect);
        Assert.Empty(failed);
    }

    /// <summary>A page requests its data, and the server may have nothing new. That isn't a failure.</summary>
    [Fact]
    public void ReopenedPagesShowNoFailure()
    {
        EnterWithAllFunctions();
        List<string> failed = [];
        foreach (var window in typeof(FramePanel).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(FramePanel))))
        {
            // Each page is opened twice in a row, because the second request is the one for which
            // the server may have nothing new. A page 2 with an inner page 1 gives "2", "2",
            // "2:1", "2:1". A window without pages is skipped.
            foreach (string page in PagesOf(window).SelectMany(static page => (string[])[page, page]).ToArray())
            {
                UIManager.HideAllPanelAboveNormal(false);
                ObjectManager.mRole!.GoToEvent(null, window.Name, AnyItem, page);
                _player.Wait(1);
                // ReadScreen puts texts in quotation marks, so this finds the message only as a
                // whole text, not as a part of a longer one.
                if (ReadScreen().Contains($"\"{TextManager.GetSysString("sys_in_vain")}\""))
                    failed.Add($"{window.Name} {page}");
            }
        }
        Assert.Empty(failed);
    }

    /// <summary>The pages of a window as links name them, including pages within pages.</summary>
    private static IEnumerable<string> PagesOf(Type window) =>
        from page in window.Assembly.GetTypes()
        from attribute in page.GetCustomAttributes<PageAttribute>()
        where attribute.Frame == window
        from path in PagesOf(page).Select(inner => $"{attribute.Number}:{inner}").Prepend($"{attribute.Number}")
        select path;

    /// <summary>
    /// The level is raised on the server, and the wait gives the client time to receive it. The
    /// unlocking happens directly in the client's own map of functions.
    /// </summary>
    private void EnterWithAllFunctions()
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
        new DeveloperConsole(_services.Game).Execute("level 60");
        _player.Wait(4);
        foreach (var function in ObjectManager.mRole!.Get<Functions>().allFuncActivityMap.Values)
            function.bUnlock = true;
    }

    /// <summary>The visible windows and tips, and whether the role is walking or being transferred.</summary>
    private static HashSet<string> ReadScreen()
    {
        // Names of windows stay bare and texts get quotation marks, so the two can't be confused
        // in the set. Equal texts merge into one entry.
        List<Text> texts = [];
        UIManager.GetPanelScript<SystemText>()!.Node.GetComponentsBelow(texts);
        return
        [
            .. UIManager.panelMap.Values.Where(static panel => panel != null && panel.IsShow()).Select(static panel => panel.panelName),
            .. texts.Where(static text => text.IsLive).Select(static text => $"\"{text.Content}\""),
            .. FindRoadTool.isAutoMoving ? (string[])["walks"] : [],
            .. UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow("TransferSlider")!.Active ? (string[])["is transferred"] : [],
        ];
    }
}
