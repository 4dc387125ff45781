/*
 * Records packet log lines and connection events for the Messages page. Begin puts Record in place
 * of the packet log's output and switches the log on; End restores both and forgets the messages.
 * When the page is listed, Describe splits a recorded text into direction, name and values.
 */
using System.Text.RegularExpressions;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;

namespace Orrin.Client.App.Inspector;

/// <summary>Keeps the latest incoming and outgoing messages. Formatting them costs time, so it only starts on request.</summary>
internal static partial class MessageMemory
{
    private const int MaxMessages = 1000;

    private static readonly Queue<(int Number, string Text)> s_messages = new();
    private static Action<string>? s_output;
    private static bool s_wasOn;
    /// <summary>
    /// Isn't reset by End: the number is the line's Id, and the panel's outlines outlast a
    /// recording, so a reused number could show a new message already expanded.
    /// </summary>
    private static int s_count;

    public static bool IsRecording => s_output != null;

    /// <summary>The latest message comes first.</summary>
    public static IEnumerable<InspectorLine> Lines => s_messages.Reverse().Select(message => Describe(message.Number, message.Text));

    public static void Begin()
    {
        // A second Begin would save Record itself as the former output, and Record would then call
        // itself without end.
        if (s_output != null)
            return;
        (s_output, s_wasOn) = (PacketLog.Output, PacketLog.IsOn);
        PacketLog.Output = Record;
        PacketLog.IsOn = true;
        Events<SysEventLog>.AddListener(OnConnectionEvent);
        Events<SysEventNetErrMessage>.AddListener(OnConnectionEvent);
    }

    public static void End()
    {
        // InspectorKey calls End even if the inspector was never opened; there is nothing to
        // restore then.
        if (s_output == null)
            return;
        (PacketLog.Output, PacketLog.IsOn) = (s_output, s_wasOn);
        Events<SysEventLog>.RemoveListener(OnConnectionEvent);
        Events<SysEventNetErrMessage>.RemoveListener(OnConnectionEvent);
        s_output = null;
        s_messages.Clear();
    }

    // Events of the connection itself are listed between the messages.
    private static void OnConnectionEvent(SysEventLog info) => Record($"<- note \"{info.LogString}\"");

    private static void OnConnectionEvent(SysEventNetErrMessage info) => Record($"<- fault \"{info.Msg}\"");

    private static void Record(string line)
    {
        s_messages.Enqueue((++s_count, line));
        // Message 1001 pushes out the oldest.
        if (s_messages.Count > MaxMessages)
            s_messages.Dequeue();
        // The former output gets the line only if logging was on before, so recording doesn't fill
        // a log that was off.
        if (s_wasOn)
            s_output?.Invoke(line);
    }

    /// <summary>
    /// "&lt;- SERVER_CUSTOMMSG_FOO a=1" becomes the name "in  FOO" with the value "a=1", which
    /// Split turns into one child.
    /// </summary>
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

    // "<- SERVER_CUSTOMMSG_NAME values": the prefix is left out of the name, because the direction is shown anyway.
    [GeneratedRegex(@"^\S+ (?:SERVER_|CLIENT_)?(?:CUSTOMMSG_)?(?<name>\S+) ?(?<values>.*)", RegexOptions.Singleline)]
    private static partial Regex Message();

    /// <summary>
    /// Takes a quoted text or a bare word, with its name if one stands directly before it. The
    /// lookahead keeps a name before a bracket from passing as a value: "pos=(1, 2)" gives 1 and 2,
    /// both without a name.
    /// </summary>
    [GeneratedRegex("""(?:(?<name>\w+)=)?(?<value>"[^"]*"|[^\s,()\[\]|=]+(?![\w=]))""")]
    private static partial Regex Value();
}
