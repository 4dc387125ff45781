using System.IO;
using Orrin.Client.App;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// The whole game, played by itself from the login to a lost connection. The pictures of its steps are saved in artifacts/pictures/journey; then
/// the stage ends.
/// </summary>
public sealed class JourneyStage : Stage
{
    public override void Build() => new Node("Journey's host") { KeepsAcrossScenes = true }.AddComponent<Host>();

    /// <summary>Plays as a guest of its own, so that the player's account and settings stay as they are.</summary>
    private sealed class Host : Component
    {
        private readonly string _album = Path.GetFullPath(Path.Combine(Folders.Packaged, "../pictures/journey"));
        private readonly string _ownData = Folders.UserData;
        private readonly string _freshData = Directory.CreateTempSubdirectory("orrin").FullName;
        private LocalServices _services = null!;
        private readonly Pace _pace = new();
        private Journey _journey = null!;

        protected override void OnCreated()
        {
            Folders.UserData = _freshData;
            _services = new(elsewhere: null);
            FirstScene.Build(_services.Profile);
            _journey = Journey.Begin(_services.Game!, _album);
        }

        protected override void OnFrame()
        {
            _pace.Count(World.Clock.RealTime);
            if (!_journey.IsOver)
                return;
            Enabled = false;
            Console.WriteLine($"The journey {(_journey.Failure == null ? "is over" : "broke off")}; its pictures are in {_album}");
            Console.WriteLine($"Its pace: {_pace}");
            Environment.ExitCode = _journey.Failure == null ? 0 : 1;
            World.Quit();
        }

        protected override void OnDestroyed()
        {
            _services.Dispose();
            Folders.UserData = _ownData;
            Directory.Delete(_freshData, recursive: true);
        }
    }
}
