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
    private Door? _door;

    protected StartFixture() => PlatformUtils.device = Device;

    private protected Store Store { get; } = new();

    private protected PlayedDevice Device { get; } = new();

    private protected Services Services { get; private set; } = null!;

    private protected Player Player => _player!;

    protected bool HasLeft => _door!.WasUsed;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _player?.Dispose();
        Services?.Dispose();
        Store.Dispose();
        (PlatformUtils.device, PlatformUtils.sdkMiddleware) = (new(), new DesktopSdk());
    }

    /// <summary>Starts the game. It runs only when the test first waits, so that files can still be prepared.</summary>
    protected void Start(string album, Func<WebOptions, WebOptions>? change = null)
    {
        Services = new(options => change?.Invoke(Store.Serve(options)) ?? Store.Serve(options));
        _player = new(Services.Profile with { resourceUpdateMethod = ResourceUpdateMethod.Launch }, album);
        _door = new Node("Door") { KeepsAcrossScenes = true }.AddComponent<Door>();
    }

    /// <summary>The path of a downloaded file.</summary>
    protected static string Local(string file) =>
        Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.UserData, "ABVersions")).FullName, file);

    protected void AssertFetched(VersionAssetData bundle)
    {
        Assert.Equal(bundle.Md5, FileUtils.GetFileMd5(Local(bundle.Path)));
        Assert.Equal([Local(bundle.Path)], Directory.GetFiles(Local(""), bundle.Path + "*"));
    }

    /// <summary>Waits until a text is visible that contains these words, or those of the launcher with this key.</summary>
    protected void Read(string words) => Player.WaitUntil(() => Shows(words), $"the words \"{words}\"");

    protected static bool Shows(string words) => Live<Text>().Exists(text => text.Content.Contains(Config.GetUdpateLangage(words)));

    /// <summary>Presses the button with these words, or those of the launcher with this key.</summary>
    protected void Choose(string label)
    {
        Button? button = null;
        Player.WaitUntil(
            () => (button = Live<Button>()
                .FirstOrDefault(found => found.Node.GetComponentBelow<Text>().OrNull()?.Content == Config.GetUdpateLangage(label))) != null,
            $"a button \"{label}\"");
        button!.Clicked.Raise(button.Node);
    }

    protected static List<T> Live<T>() where T : Component
    {
        var found = new List<T>();
        World.Current.FindByTag("UICamera")!.GetComponentsBelow(found);
        return found;
    }

    private sealed class Door : Component
    {
        public bool WasUsed { get; private set; }

        protected override void OnQuitting() => WasUsed = true;
    }
}
