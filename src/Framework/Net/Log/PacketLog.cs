using System.Text;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Log;

/// <summary>The name of a custom message, and whether the log hides its values.</summary>
public readonly record struct CustomMessageInfo(string Name, bool IsSecret);

/// <summary>Logs messages, sent or received, with their names and values. Secret values and those of unknown messages are hidden.</summary>
public static class PacketLog
{
    private const string In = "<-";
    private const string Out = "->";

    /// <summary>Turns the log on. Check it before logging a message, because describing one is expensive.</summary>
    public static bool IsOn { get; set; }

    /// <summary>Where the lines go. By default they bypass the log's severity filter.</summary>
    public static Action<string> Output { get; set; } = line => LogSystem.Output(EnumLogLevel.Log, line);

    /// <summary>Describes the custom messages of the server by id. The values of those it doesn't know stay hidden.</summary>
    public static Func<int, CustomMessageInfo?>? ServerCustom { get; set; }

    /// <summary>Describes the custom messages of the client by id. The values of those it doesn't know stay hidden.</summary>
    public static Func<int, CustomMessageInfo?>? ClientCustom { get; set; }

    /// <summary>A value as the log shows it.</summary>
    public static string Describe(object? value) => new StringBuilder().AppendValue(value).ToString();

    /// <param name="rest">The data behind the part that the message itself has read.</param>
    internal static void Received(IMessage msg, LoadArchive rest) => Write(In, line =>
    {
        if (msg is MessageServerCustom custom)
            AppendCustom(line, custom.Cmd, ServerCustom, custom.Args);
        else
            line.Append(MessageTable.NameOf(msg)).AppendValues(msg).AppendData(msg, rest);
    });

    /// <summary>Logs the id and the length of a message without a class.</summary>
    internal static void ReceivedUnknown(int id, LoadArchive rest) => Write(In, line =>
    {
        var raw = new RawDataMessage();
        raw.Load(rest);
        line.Append((GlobalServerMsg)id).Append(' ').AppendValue(raw.RawData);
    });

    internal static void Sent(IMessage msg) => Write(Out, line => line.Append(MessageTable.NameOf(msg)).AppendValues(msg));

    internal static void SentCustom(int id, object[] args) => Write(Out, line => AppendCustom(line, id, ClientCustom, args));

    private static void AppendCustom(StringBuilder line, int id, Func<int, CustomMessageInfo?>? describe, object args)
    {
        CustomMessageInfo info = describe?.Invoke(id) ?? new CustomMessageInfo("custom message", IsSecret: true);
        line.Append(info.Name).Append(" (").Append(id).Append(") ");
        if (info.IsSecret)
            line.Append(PacketText.Hidden);
        else
            line.AppendValue(args);
    }

    /// <summary>An exception in the description must not stop the message.</summary>
    private static void Write(string direction, Action<StringBuilder> describe)
    {
        var line = new StringBuilder(direction).Append(' ');
        try
        {
            describe(line);
        }
        catch (Exception e)
        {
            line.Append(" ... ").Append(e.Message);
        }
        Output(line.ToString());
    }
}
