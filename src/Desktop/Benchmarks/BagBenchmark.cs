/*
 * Opens a full bag in a game without a display and reports the median and the worst frame time,
 * and how many frames miss the budget. The local Step clicks a filter, scrolls the list and
 * advances the game. It serves the warm-up and the measurement alike, and both count their frames
 * from 0.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Windows;

namespace Orrin.Desktop;

/// <summary>
/// The cost of a frame while a full bag of 100 items is scrolled up and down, and filtered twice a second. The graphics card's work is left
/// out.
/// </summary>
internal static class BagBenchmark
{
    private const double FrameBudgetMilliseconds = BenchmarkGame.FrameSeconds * 1000;
    private const int WarmUpFrames = 240;
    private const int Frames = 600;
    private const int FramesPerFilter = 30;

    private static readonly string[] s_filters = ["Equip", "All", "Other", "All"];

    public static string Run()
    {
        using var game = new BenchmarkGame();
        new FullBagStage().Build();
        Node bag = UIManager.GetPanelScript<CharacterMainPanel>()!.Node;
        ScrollView list = bag.FindChild("BgPanel/ScrollView")!.GetComponent<ScrollView>()!;

        // 240 frames make eight clicks, so the cycle of four filters runs twice before anything is
        // measured.
        for (int i = 0; i < WarmUpFrames; i++)
            Step(i);
        double[] times = BenchmarkGame.Measure(Frames, Step).Times;
        return $"{"A full bag",-12} {times[Frames / 2],7:F1} ms a frame, {times[^1]:F1} ms at worst; "
            + $"{times.Count(time => time > FrameBudgetMilliseconds)} of {Frames} frames too late for 60 a second";

        void Step(int frame)
        {
            if (frame % FramesPerFilter == 0)
            {
                // Frame 90 gives 90 / 30 = 3, the last filter, and frame 120 gives 4 % 4 = 0, the
                // first again.
                Button filter = bag.FindChild($"TabGrid/{s_filters[frame / FramesPerFilter % s_filters.Length]}")!.GetComponent<Button>()!;
                filter.Clicked.Raise(filter.Node);
            }
            // The cosine becomes a position between 0 and 1, which repeats about every 63 frames.
            list.Position = new(0, 0.5f + (0.5f * MathF.Cos(frame * 0.1f)));
            game.Step();
        }
    }
}
