using System.IO;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// Plays the game automatically: the login, the world and lost connections. The pictures of its steps are saved in
/// artifacts/pictures/journey; then the program ends.
/// </summary>
public sealed class JourneyStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("journey", Journey.Kind.Road);
}

/// <summary>As <see cref="JourneyStage"/>, but the first battle; its pictures are in artifacts/pictures/evening.</summary>
public sealed class EveningStage : Stage
{
    public override void Build() =>
        FreshGame.Launch(startsInFirstBattle: true).Node.AddComponent<JourneyHost>().Begin("evening", Journey.Kind.Evening);
}

/// <summary>As <see cref="JourneyStage"/>, but only a new role's first fights; its pictures are in artifacts/pictures/practice.</summary>
public sealed class PracticeStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("practice", Journey.Kind.Practice);
}

/// <summary>As <see cref="JourneyStage"/>, but in the wardrobe; its pictures are in artifacts/pictures/wardrobe.</summary>
public sealed class TryOnStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("wardrobe", Journey.Kind.TryOn);
}

/// <summary>Ten minutes of auto combat, after which the role dies and revives; its pictures are in artifacts/pictures/alone.</summary>
public sealed class AloneStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("alone", Journey.Kind.Alone);
}

/// <summary>A new role that reaches level 5 only by fighting; its pictures are in artifacts/pictures/levels.</summary>
public sealed class LevelsStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("levels", Journey.Kind.Levels);
}

/// <summary>
/// A level 6 role fights the bandits' chief: it stands still, uses auto combat, or reacts to his attacks. With --offscreen, this only
/// happens in real time if --commands is given, too.
/// </summary>
public sealed class DuelStage : Stage
{
    public override void Build() => FreshGame.Launch().Node.AddComponent<JourneyHost>().Begin("duel", Journey.Kind.Duel);
}

/// <summary>Ends the program when the journey is over.</summary>
internal sealed class JourneyHost : Component
{
    private readonly FrameRateCounter _frameRate = new();
    private string _album = "";
    private Journey _journey = null!;

    /// <param name="name">The folder of the pictures.</param>
    public void Begin(string name, Journey.Kind kind)
    {
        _album = Path.GetFullPath(Path.Combine(Folders.Packaged, "../pictures", name));
        _journey = Journey.Begin(Node.GetComponent<FreshGame>()!.Server, _album, kind);
    }

    protected override void OnFrame()
    {
        _frameRate.Count(World.Clock.RealTime);
        if (!_journey.IsOver)
            return;
        Enabled = false;
        Console.WriteLine(
            $"The journey {(_journey.Failure == null ? "is over" : "broke off: " + _journey.Failure)}; its pictures are in {_album}");
        Console.WriteLine($"Frame rate: {_frameRate}");
        Environment.ExitCode = _journey.Failure == null ? 0 : 1;
        World.Quit();
    }
}
