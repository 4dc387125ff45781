/*
 * Receives the guild's boss, list, info, activity and dinner callbacks and passes each straight to
 * Unbuilt.Here(), reading none of the arguments. The list callback takes no context, so its
 * signature differs from the others.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnGuildBoss(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGuildListCallBack(int id, ValueList args) => Unbuilt.Here();

    public static void OnMsgGuildInfoCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGuildActivityCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGuildDineCallBack(int id, ValueList args, object? context) => Unbuilt.Here();
}
