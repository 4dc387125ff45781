/*
 * Each handler passes straight on to Unbuilt.Here and reads none of its parameters, so no message
 * content is used here. Three of them take a context besides the id and the values.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgExchangeSuccess(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgDeathCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnExchangeCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgShopCallBack(int id, ValueList args) => Unbuilt.Here();

    public static void OnMsgShoppingCallBack(int id, ValueList args) => Unbuilt.Here();

    public static void OnMsgBuyRefreshCountCallBack(int id, ValueList args) => Unbuilt.Here();
}
