namespace Orrin.Client.Messages;

/// <summary>Requests and answers that don't belong to a feature.</summary>
public static partial class MessageHandler
{
    public const string CONNECTFIGHTSERVERTIMEKEY = "ConnectFightServerTimeKey";
    public const string ENTERNORMALWORLD = "enternormalworld";
}
