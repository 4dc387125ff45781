using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnSNSCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgPlayerInfo(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgChangeNameCallBack(int id, ValueList args, object? context) => Unbuilt.Here();
}
