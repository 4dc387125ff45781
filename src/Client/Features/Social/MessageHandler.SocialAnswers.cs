/*
 * Holds four server callbacks with one common signature of id, arguments and context; they leave
 * all three unused and only call Unbuilt.Here.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnReceiveMA(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnReceiveSwornMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgRedPacket(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMessageActivityCall(int id, ValueList args, object? context) => Unbuilt.Here();
}
