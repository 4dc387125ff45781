/*
 * Floods the world chat with lines, first to warm up and then to measure the frame times, the
 * number of lines that stay and the growth of the managed heap.
 */
using Orrin.Client.Features.Chat;
using Orrin.Data.Protocol;

namespace Orrin.Desktop;

/// <summary>The cost of a frame while ten thousand lines arrive in the open chat, and the memory that they take.</summary>
internal static class ChatBenchmark
{
    private const int WarmUpFrames = 120;
    private const int Frames = 600;
    /// <summary>
    /// 600 measured frames of 17 lines make 10,200; the warm-up sends 2,040 before them.
    /// </summary>
    private const int LinesPerFrame = 17;

    public static string Run()
    {
        using var game = new BenchmarkGame();
        new ChatPanelStage().Build();
        for (int i = 0; i < WarmUpFrames; i++)
            Step(i);
        // Taken after the warm-up and with a full collection, as at the end, so that neither
        // garbage nor the memory of the first frames counts as growth.
        long before = GC.GetTotalMemory(forceFullCollection: true);
        double[] times = BenchmarkGame.Measure(Frames, Step).Times;
        double growth = (GC.GetTotalMemory(forceFullCollection: true) - before) / 1e6;
        int kept = ChatModule.GetShowList(ChatType.World).Count;
        return $"{"A flood",-12} {times[Frames / 2],7:F1} ms a frame, {times[^1]:F1} ms at worst, while {Frames * LinesPerFrame:N0} lines of chat arrive; {kept} stay, and {growth:F1} MB";

        void Step(int frame)
        {
            for (int line = 0; line < LinesPerFrame; line++)
                ChatModule.AddSpeechInfos(ChatType.World, "Grim",
                    $"Line {frame}.{line}: who buys my old boots? They have seen every road of the valley.", 12, modelId: "31");
            game.Step();
        }
    }
}
