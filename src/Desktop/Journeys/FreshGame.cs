using System.IO;
using Orrin.Client.App;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.LocalServer;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// A game that has just been launched for the first time, with a server of its own. The player's account and settings stay as they are.
/// </summary>
internal sealed class FreshGame : Component
{
    private readonly string _ownData = Folders.UserData;
    private readonly string _freshData = Directory.CreateTempSubdirectory("orrin").FullName;
    private LocalServices _services = null!;

    public GameServer Server => _services.Game!;

    public static FreshGame Launch(bool startsInFirstBattle = false)
    {
        var game = new Node("Fresh game") { KeepsAcrossScenes = true }.AddComponent<FreshGame>();
        game.Begin(startsInFirstBattle);
        return game;
    }

    private void Begin(bool startsInFirstBattle)
    {
        Folders.UserData = _freshData;
        _services = new(remoteServer: null, startsInFirstBattle);
        FirstScene.Build(_services.Profile);
    }

    protected override void OnFrame() => _services.Step();

    protected override void OnDestroyed()
    {
        // Some windows save settings when they close.
        UIManager.ClearAllPanel();
        _services.Dispose();
        Folders.UserData = _ownData;
        Directory.Delete(_freshData, recursive: true);
    }
}
