namespace Orrin.Client.Messages;

/// <summary>Requests to the server, and its answers, that belong to no feature.</summary>
public static partial class MessageHandler
{
    public const string CONNECTFIGHTSERVERTIMEKEY = "ConnectFightServerTimeKey";
    public const string ENTERNORMALWORLD = "enternormalworld";
}
