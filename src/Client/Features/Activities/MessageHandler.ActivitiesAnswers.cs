/*
 * Gives the handlers for activity messages one shared signature of message number, value list and
 * optional context, so that a single delegate type can hold them. They return nothing, and this
 * part of the static class holds no state.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgOperateActivityCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void ServerToCustomInfo(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnResceiveWishMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnPrincessBless(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnResceiveSnatchTreasureMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnResceiveRouletteResultMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnGiftMsg(int id, ValueList args, object? context) => Unbuilt.Here();
}
