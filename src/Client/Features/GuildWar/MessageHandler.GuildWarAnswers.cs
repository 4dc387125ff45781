/*
 * Gives the server's plunder message and two guild cross messages handlers of one shape: a number,
 * a list of values and an optional context.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnPlunderServerMsgReceive(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGuildCrossDataCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGuildCrossSceneDataCallBack(int id, ValueList args, object? context) => Unbuilt.Here();
}
