using System.IO;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>For tests of the launch and of updates. The servers have newer content than the device.</summary>
public abstract class StartFixture : IDisposable
{
    protected const int MegaByte = 1 << 20;

    private Player? _player;
    private QuitObserver? _quitObserver;

    protected StartFixture() => PlatformUtils.device = Device;

    private protected Store Store { get; } = new();

    private protected TestDevice Device { get; } = new();

    private protected Services Services { get; private set; } = null!;

    private protected Player Player => _player!;

    protected bool HasQuit => _quitObserver!.HasQuit;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _player?.Dispose();
        Services?.Dispose();
        Store.Dispose();
        (PlatformUtils.device, PlatformUtils.sdkMiddleware) = (new(), new DesktopSdk());
    }

    /// <summary>Starts the game. It runs only when the test first waits, so that files can still be prepared.</summary>
    protected void Start(string folder, Func<WebOptions, WebOptions>? changeOptions = null)
    {
        Services = new(options => changeOptions?.Invoke(Store.Serve(options)) ?? Store.Serve(options));
        _player = new(Services.Profile with { resourceUpdateMethod = ResourceUpdateMethod.Launch }, folder);
        _quitObserver = new Node("Door") { KeepsAcrossScenes = true }.AddComponent<QuitObserver>();
    }

    /// <summary>The path of a downloaded file.</summary>
    protected static string Local(string file) =>
        Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.UserData, "ABVersions")).FullName, file);

    protected void AssertFetched(VersionAssetData bundle)
    {
        Assert.Equal(bundle.Md5, FileUtils.GetFileMd5(Local(bundle.Path)));
        Assert.Equal([Local(bundle.Path)], Directory.GetFiles(Local(""), bundle.Path + "*"));
    }

    /// <summary>Waits until a text is visible that contains this one, or the launcher's text with this key.</summary>
    protected void WaitForText(string expected) => Player.WaitUntil(() => IsTextShown(expected), $"the text \"{expected}\"");

    protected static bool IsTextShown(string expected) =>
        FindAll<Text>().Exists(text => text.Content.Contains(Config.GetUdpateLangage(expected)));

    /// <summary>Clicks the button with this label, or with the launcher's text with this key.</summary>
    protected void ClickButton(string label)
    {
        Button? button = null;
        Player.WaitUntil(
            () => (button = FindAll<Button>()
                .FirstOrDefault(found => found.Node.GetComponentBelow<Text>().OrNull()?.Content == Config.GetUdpateLangage(label))) != null,
            $"a button \"{label}\"");
        button!.Clicked.Raise(button.Node);
    }

    protected static List<T> FindAll<T>() where T : Component
    {
        var found = new List<T>();
        World.Current.FindByTag("UICamera")!.GetComponentsBelow(found);
        return found;
    }

    private sealed class QuitObserver : Component
    {
        public bool HasQuit { get; private set; }

        protected override void OnQuitting() => HasQuit = true;
    }
}
