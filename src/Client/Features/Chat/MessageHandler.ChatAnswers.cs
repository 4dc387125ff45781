/*
 * Receives the server's chat messages; each method passes straight on to Unbuilt.Here() and reads
 * none of its arguments.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgGmcc(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgCrossChat(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgCrossChatHISTORY(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsg_DEL_HISTORY_CHAT(int id, ValueList args, object? context) => Unbuilt.Here();

    /// <summary>
    /// From here on, the methods take no context, so they fit another delegate type than those
    /// above.
    /// </summary>
    public static void OnMsgChatSystemCallBack(int id, ValueList args) => Unbuilt.Here();

    public static void OnMsgChatPlayerCallBack(int id, ValueList args) => Unbuilt.Here();

    public static void OnMsgChatHistroyCallBack(int id, ValueList args) => Unbuilt.Here();
}
