using System.Text.RegularExpressions;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;

namespace Orrin.Client.App.Inspector;

/// <summary>Keeps the last messages in and out. Writing them down costs time, so that only begins when somebody asks.</summary>
internal static partial class MessageMemory
{
    private const int Most = 1000;

    private static readonly Queue<(int Number, string Text)> s_messages = new();
    private static Action<string>? s_output;
    private static bool s_wasOn;
    private static int s_count;

    /// <summary>Somebody has asked: a developer plays.</summary>
    public static bool IsKept => s_output != null;

    /// <summary>The latest comes first.</summary>
    public static IEnumerable<InspectorLine> Lines => s_messages.Reverse().Select(message => Describe(message.Number, message.Text));

    public static void Begin()
    {
        if (s_output != null)
            return;
        (s_output, s_wasOn) = (PacketLog.Output, PacketLog.IsOn);
        PacketLog.Output = Take;
        PacketLog.IsOn = true;
        Events<SysEventLog>.AddListener(Note);
        Events<SysEventNetErrMessage>.AddListener(Note);
    }

    public static void End()
    {
        if (s_output == null)
            return;
        (PacketLog.Output, PacketLog.IsOn) = (s_output, s_wasOn);
        Events<SysEventLog>.RemoveListener(Note);
        Events<SysEventNetErrMessage>.RemoveListener(Note);
        s_output = null;
        s_messages.Clear();
    }

    // What the connection itself has to say stands between the messages, where it happened.
    private static void Note(SysEventLog news) => Take($"<- note \"{news.LogString}\"");

    private static void Note(SysEventNetErrMessage news) => Take($"<- fault \"{news.Msg}\"");

    private static void Take(string line)
    {
        s_messages.Enqueue((++s_count, line));
        if (s_messages.Count > Most)
            s_messages.Dequeue();
        if (s_wasOn)
            s_output?.Invoke(line);
    }

    private static InspectorLine Describe(int number, string text)
    {
        Match message = Message().Match(text);
        string values = message.Groups["values"].Value;
        string name = $"{(text.StartsWith('<') ? "in" : "out")}  {message.Groups["name"]}";
        return new(name, values, values.Length == 0 ? null : Split(values)) { Id = $"{number}" };
    }

    private static IEnumerable<InspectorLine> Split(string values)
    {
        foreach (Match value in Value().Matches(values))
            yield return new(value.Groups["name"].Value, value.Groups["value"].Value);
    }

    // "<- SERVER_CUSTOMMSG_NAME values": what the direction says already is left out of the name.
    [GeneratedRegex(@"^\S+ (?:SERVER_|CLIENT_)?(?:CUSTOMMSG_)?(?<name>\S+) ?(?<values>.*)", RegexOptions.Singleline)]
    private static partial Regex Message();

    [GeneratedRegex("""(?:(?<name>\w+)=)?(?<value>"[^"]*"|[^\s,()\[\]|=]+(?![\w=]))""")]
    private static partial Regex Value();
}
