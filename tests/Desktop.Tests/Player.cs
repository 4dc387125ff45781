using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests;

/// <summary>Somebody who starts the game, waits for what he wants to see, and presses it. What he saw lies in artifacts/pictures.</summary>
internal sealed class Player : IDisposable
{
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(60);

    private readonly World _world = new() { Bundles = { WaitsForWorkers = true } };
    private readonly Painter _painter;
    private readonly string _album;

    public Player(GameWindow window, Platform profile, string album)
    {
        _world.Input.Device = window;
        _painter = new(window, _world) { IsPaused = true };
        _album = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "../pictures", album)).FullName;
        FirstScene.Build(profile);
    }

    public void WaitUntil(Func<bool> isThere, string what)
    {
        var since = Stopwatch.StartNew();
        while (!isThere())
        {
            Assert.True(since.Elapsed < s_patience, $"the player waits for {what}, and sees {Describe()}");
            _world.Step(1 / 60.0);
            Thread.Sleep(1);
        }
    }

    /// <summary>Looks on for a while.</summary>
    public void Watch(double seconds)
    {
        double end = _world.Clock.Time + seconds;
        WaitUntil(() => _world.Clock.Time >= end, "nothing");
    }

    /// <summary>Waits until a window shows and can be used.</summary>
    public void WaitFor<T>() where T : PanelLogic => WaitUntil(() => UIManager.GetPanelScript<T>() is { } panel && panel.IsShow() && panel.Node.Active, typeof(T).Name);

    /// <summary>Presses a button of a window, as soon as it can be pressed.</summary>
    public void Press<T>(string button) where T : PanelLogic
    {
        WaitFor<T>();
        Press(UIManager.GetPanelScript<T>()!.Node, button);
    }

    /// <summary>Presses a button of the launcher's screen.</summary>
    public void PressLauncher(string button)
    {
        WaitUntil(() => Instance.Get<GuideUI>() is { } screen && screen != null, "the launcher's screen");
        Press(_world.FindByTag("UICamera")!, button);
    }

    /// <summary>Keeps what the player sees now.</summary>
    public void Photograph(string name)
    {
        _painter.IsPaused = false;
        _world.Step(1 / 60.0);
        File.WriteAllBytes(Path.Combine(_album, name + ".png"), Pictures.CaptureScreen().EncodePng());
        _painter.IsPaused = true;
    }

    public void Dispose()
    {
        Stage.Leave(_world);
        _painter.Dispose();
    }

    private void Press(Node window, string name)
    {
        Button? button = null;
        WaitUntil(() => (button = window.FindChild(name)?.GetComponent<Button>()) is { IsLive: true, Usable: true }, $"a button named {name}");
        button!.Clicked.Raise(button.Node);
    }

    private static string Describe() => string.Join(", ", UIManager.panelMap.Values.Where(panel => panel != null && panel.IsShow()).Select(panel => panel.panelName));
}
