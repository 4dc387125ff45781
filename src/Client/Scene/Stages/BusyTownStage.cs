using System.Numerics;
using Orrin.Client.Units;

namespace Orrin.Client.Scene.Stages;

/// <summary>The market of Herongate with sixty players who run, ride, practise or stand about. Benchmarks measure it.</summary>
public sealed class BusyTownStage() : PlaceStage(1002, new(0, -18))
{
    private const int PlayerCount = 60;

    private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];

    private readonly List<CPlayerObject> _players = [];

    /// <summary>Whether all players have their models and clothes.</summary>
    public bool IsDressed => !World.Current.Bundles.IsLoading
        && _players.TrueForAll(player => player.mFBX.OrNull()?.GetComponent<CharacterCombineCustom>()?.CombineSmr != null);

    /// <summary>Adds the players: some in the lane from south to north, the others in the street that crosses it.</summary>
    public void Fill()
    {
        var random = new Random(5);
        for (int i = 0; i < PlayerCount; i++)
        {
            bool isInLane = i % 5 < 2;
            Vector2 RandomPosition() => isInLane ? new(Between(-3, 2), Between(-20, 6)) : new(Between(-26, 28), Between(-6.5f, 1.5f));
            string model = s_models[random.Next(s_models.Length)];
            _players.Add((i % 6) switch
            {
                0 => AddPlayer(i, model, RandomPosition(), practises: true),
                1 or 3 => AddPlayer(i, model, RandomPosition()),
                _ => AddRunner(i, model, speed: 4, RandomPosition(), RandomPosition()),
            });
        }

        float Between(float min, float max) => float.Lerp(min, max, random.NextSingle());
    }

    public void Empty()
    {
        foreach (var player in _players)
        {
            var body = player.mVisualTrans;
            player.OnRemoveObjectBefore(bImmediatelyDelete: true);
            body.OrNull()?.Destroy();
        }
        _players.Clear();
    }

    protected override void Open()
    {
        Look(new(-1.2f, 3.2f, -25), new(0.6f, 2.2f, -6), view: 44);
        _players.Clear();
        Fill();
    }
}
