using System.Text;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Log;

/// <summary>What the game knows of a custom message. Of a secret one the log shows only the name.</summary>
public readonly record struct CustomMessageInfo(string Name, bool IsSecret);

/// <summary>Prints every message in and out, by name and with its values, but nothing marked <see cref="NotLoggedAttribute"/>.</summary>
public static class PacketLog
{
    private const string In = "<-";
    private const string Out = "->";

    /// <summary>The one switch. Ask it before calling anything here: the log's work costs, even unseen.</summary>
    public static bool IsOn { get; set; }

    /// <summary>Where the lines go: past the log's own filter, for whoever switches this on wants to see it.</summary>
    public static Action<string> Output { get; set; } = line => LogSystem.Output(EnumLogLevel.Log, line);

    /// <summary>Describes the custom messages of the server by id. The values of those it doesn't know stay hidden.</summary>
    public static Func<int, CustomMessageInfo?>? ServerCustom { get; set; }

    /// <summary>Describes the custom messages of the client by id. The values of those it doesn't know stay hidden.</summary>
    public static Func<int, CustomMessageInfo?>? ClientCustom { get; set; }

    /// <summary>A value as the log shows it.</summary>
    public static string Describe(object? value) => new StringBuilder().AppendValue(value).ToString();

    /// <param name="rest">Stands behind what the message itself has read.</param>
    internal static void Received(IMessage msg, LoadArchive rest) => Write(In, line =>
    {
        if (msg is MessageServerCustom custom)
            AppendCustom(line, custom.Cmd, ServerCustom, custom.Args);
        else
            line.Append(MessageTable.NameOf(msg)).AppendValues(msg).AppendData(msg, rest);
    });

    /// <summary>A message that no class reads. Of what it says, only the length shows.</summary>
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

    /// <summary>A log must not cost the message that it shows.</summary>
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
