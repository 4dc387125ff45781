/*
 * Gives the equipment callbacks of MessageHandler one shared shape: a message id, a ValueList of
 * arguments and a context that may be null. Each body only calls Unbuilt.Here(), so id, args and
 * context are not read here.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgEnchanting(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnCastMessageCallback(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgGemComposeResult(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnRecastMessageCallback(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnStarUpgradeMessageCallback(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgComposeResult(int id, ValueList args, object? context) => Unbuilt.Here();
}
