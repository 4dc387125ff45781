/*
 * Sends the client's reports about a quest to the server: each public method picks a sub-message,
 * and SendTask puts it under the quest message header as a number, followed by the id of the
 * quest.
 */
namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>The cutscene that a quest asks for is over.</summary>
    public static void OnLogicCGDone(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE, taskId);

    public static void OnLogicSwitchGroup(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SWITCH_GROUP, taskId);

    public static void OnLogicSwitchScene(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SWITCH_SCENE, taskId);

    private static void SendTask(MessageDefine.TASK_CLIENT_SECOND request, int taskId) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)request, taskId);
}
