/*
 * Entry points for server messages about bosses, the arena, secret scenes and other fights. They
 * share one signature of message id, arguments and context, hold no state of their own, and each
 * goes straight to Unbuilt.Here without reading its arguments.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgWorldBossCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnReceiveArenaMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnPracticeSecret(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnResceivePVPMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgBossBorn(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgWantedCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnLogicSecretScene(int id, ValueList args, object? context) => Unbuilt.Here();
}
