using System.Linq;
using Orrin.Framework.Net.Log;

namespace Orrin.Client.App.Inspector;

/// <summary>Keeps the last messages in and out while somebody looks at them.</summary>
internal static class MessageMemory
{
    private const int Most = 300;

    private static readonly Queue<string> s_lines = new();
    private static Action<string>? s_output;
    private static bool s_wasOn;

    /// <summary>The latest comes first.</summary>
    public static IEnumerable<InspectorLine> Lines => s_lines.Reverse().Select(Split);

    public static void Begin()
    {
        if (s_output != null)
            return;
        (s_output, s_wasOn) = (PacketLog.Output, PacketLog.IsOn);
        PacketLog.Output = Take;
        PacketLog.IsOn = true;
    }

    public static void End()
    {
        if (s_output == null)
            return;
        (PacketLog.Output, PacketLog.IsOn) = (s_output, s_wasOn);
        s_output = null;
    }

    private static void Take(string line)
    {
        s_lines.Enqueue(line);
        if (s_lines.Count > Most)
            s_lines.Dequeue();
        if (s_wasOn)
            s_output?.Invoke(line);
    }

    // "<- Name values"
    private static InspectorLine Split(string line)
    {
        int end = line.IndexOf(' ', 3);
        return end < 0 ? new(line, "") : new(line[..end], line[(end + 1)..]);
    }
}
