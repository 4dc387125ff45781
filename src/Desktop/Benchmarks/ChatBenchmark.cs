using Orrin.Client.Features.Chat;
using Orrin.Data.Protocol;

namespace Orrin.Desktop;

/// <summary>
/// What a frame costs while ten thousand lines flood a channel that the player looks at, and what stays of them in memory.
/// </summary>
internal static class ChatBenchmark
{
    private const int WarmUp = 120;
    private const int Frames = 600;
    private const int LinesInFrame = 17;

    public static string Run()
    {
        using var game = new BenchmarkGame();
        new ChatPanelStage().Build();
        for (int i = 0; i < WarmUp; i++)
            Step(i);
        long before = GC.GetTotalMemory(forceFullCollection: true);
        double[] times = BenchmarkGame.Measure(Frames, Step).Times;
        double grown = (GC.GetTotalMemory(forceFullCollection: true) - before) / 1e6;
        int kept = ChatModule.GetShowList(ChatType.World).Count;
        return $"{"A flood",-12} {times[Frames / 2],7:F1} ms a frame, {times[^1]:F1} ms at worst, while {Frames * LinesInFrame:N0} lines of chat arrive; {kept} stay, and {grown:F1} MB";

        void Step(int frame)
        {
            for (int line = 0; line < LinesInFrame; line++)
                ChatModule.AddSpeechInfos(ChatType.World, "Grim",
                    $"Line {frame}.{line}: who buys my old boots? They have seen every road of the valley.", 12, modelId: "31");
            game.Step();
        }
    }
}
