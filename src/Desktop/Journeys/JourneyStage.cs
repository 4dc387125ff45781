using System.IO;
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
    public override void Build() => FreshGame.Launch().Node.AddComponent<Host>();

    private sealed class Host : Component
    {
        private readonly string _album = Path.GetFullPath(Path.Combine(Folders.Packaged, "../pictures/journey"));
        private readonly Pace _pace = new();
        private Journey _journey = null!;

        protected override void OnCreated() => _journey = Journey.Begin(Node.GetComponent<FreshGame>()!.Server, _album);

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
    }
}
