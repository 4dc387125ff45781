/*
 * Passes the server's answers on: the mark answer goes unchanged to the listeners of MarkDataView,
 * which must therefore exist before it arrives.
 */
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgFashionInfoCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgMarkConcise(int id, ValueList args, object? context)
        => Instance.Get<MarkDataView>()!.markConciseCallBack.ExecuteCalls(id, args, context);
}
