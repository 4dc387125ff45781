/*
 * Gathers static entry points for server messages about battles, the border auction, jail and
 * nations. They share one signature: an id, the list of values and a context that may be null.
 * None returns a value, so a caller learns nothing of the outcome from the call.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnMsgOutAreaBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgInAreaBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgBorderBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgBorderAuctionCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgMeleeCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    /// <summary>
    /// Jail has a private handler of the same name, but that one takes MessageValues; a change to
    /// one does not reach the other.
    /// </summary>
    public static void OnResceiveJailMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgAsuraBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgOutCrossBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgInCrossBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgOutBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgInBattle(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgNationInfo(int id, ValueList args, object? context) => Unbuilt.Here();
}
