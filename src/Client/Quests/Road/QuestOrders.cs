/*
 * Turns each quest message from the server into an action on the client. The first number of a
 * message selects the order: a count of finished quests is raised through the quest log's
 * taskInfoCallBack, while the orders to play, walk, show a tip or talk look up the quest's row and
 * act on it. The same count also drives the offer of another spying or recovering quest: OfferNext
 * subscribes a handler and requests the count, and the answer comes back through the message
 * handler to Offer, which asks the player.
 */
using Orrin.Client.Features.Team.Offers;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine.TASK_SERVER_SECOND;

namespace Orrin.Client.Quests;

/// <summary>Executes the server's orders about quests, such as to play a cutscene or to walk.</summary>
public sealed class QuestOrders : RoleFeature
{
    private const int OrderSound = 138;

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, OnTaskRecive);

    /// <summary>Called when a quest that comes several times a day is over. Offers the next one, if there is one.</summary>
    internal void OfferNext(TaskType.Type type)
    {
        // Subscribes before the request goes out, so that the handler is in place when the answer
        // raises the event.
        Role.Get<QuestLog>().taskInfoCallBack.Add(this, type == TaskType.Type.QUEST_TYPE_SPY ? OfferSpying : OfferRecovering);
        QuestLog.OnLogicRequestDetialInfo(type);
    }

    private void OnTaskRecive(MessageValues message)
    {
        SoundControl.PlayUIAudio(OrderSound);
        var order = (MessageDefine.TASK_SERVER_SECOND)message.Int();
        // Values are consumed in sequence, so the order must be read first; what follows it is
        // either a count or a quest's id. Other orders are ignored.
        if (order == SERVER_QUEST_SUB_DETAIL_INFO)
            Role.Get<QuestLog>().taskInfoCallBack.Raise(ReadCount(message));
        else if (order is SERVER_QUEST_SUB_SHOWCG or SERVER_QUEST_SUB_FINDPATH
            or SERVER_QUEST_SUB_SHOW_TASKTIP or SERVER_QUEST_SUB_SHOW_TALK)
            Execute(order, message.Int());
    }

    /// <summary>Further values are only read for spying quests.</summary>
    private static QuestLog.QuestCount ReadCount(MessageValues message)
    {
        var type = (TaskType.Type)message.Int();
        // C# evaluates arguments from left to right, so their order here is the order of the
        // values in the message: done, total, then the four spying terms.
        return new(type, message.Int(), message.Int(),
            type == TaskType.Type.QUEST_TYPE_SPY && message.HasMore ? new(message.Int(), message.Int(), message.Int(), message.Int())
                : null);
    }

    private void Execute(MessageDefine.TASK_SERVER_SECOND order, int taskId)
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is not { } quest)
        {
            LogSystem.LogWarning($"The server's message {order} names an unknown quest: {taskId}");
            return;
        }
        // A case whose condition fails does nothing, as there is no default. A cutscene, for
        // example, is skipped while another is playing.
        switch (order)
        {
            case SERVER_QUEST_SUB_SHOWCG when !SequenceControl.isTotlePlaying
                && TemplateManager.GetTemplateData<CGData>()?.Find(quest.CG) != null:
                SequenceControl.StarCG(CGMode.TaskCG, taskId);
                break;
            case SERVER_QUEST_SUB_FINDPATH:
                ContinueQuest(quest);
                break;
            case SERVER_QUEST_SUB_SHOW_TASKTIP when quest.TaskTip.Length > 0 && Role.mPlayerMainPanel != null:
                TaskTipPanel.ShowTaskTip(quest.TaskTip, null, quest.AutoTip, quest.DelayTaskTip);
                break;
            case SERVER_QUEST_SUB_SHOW_TALK when quest.TalkID.Length > 0:
                DialogControl.Open(new Dialogue
                {
                    talkId = quest.TalkID,
                    sound = quest.Sound,
                    npcId = Dialogue.LastSpeaker,
                    b_TaskAuto = quest.ClientAutoDo == 1
                });
                break;
        }
    }

    private void ContinueQuest(Task quest)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_GUILD && !GameSceneManager.bStationScene)
            return;
        if (quest.Type == TaskType.Type.QUEST_TYPE_OFFER)
        {
            UIManager.HidePanel<IntimacyOfferLevelPanel>();
            UIManager.HidePanel<IntimacyOfferPanel>();
        }
        // Waits a limited time for milestones to be shown, then does the quest's step.
        Role.Get<QuestRoad>().ContinueAfterMoments(quest.ID);
    }

    private void OfferSpying(QuestLog.QuestCount count) =>
        Offer(count, TaskType.Type.QUEST_TYPE_SPY, OfferSpying, "SpySuccess_Goon", "SpyPanel");

    private void OfferRecovering(QuestLog.QuestCount count) =>
        Offer(count, TaskType.Type.QUEST_TYPE_RECOVER, OfferRecovering, "NigthCitySuccess_Goon", "NightCitySelectItemPanel");

    private void Offer(QuestLog.QuestCount count, TaskType.Type type, Action<QuestLog.QuestCount> handler, string question, string panel)
    {
        // Counts of other types reach this handler too; it stays subscribed until its own type
        // arrives.
        if (count.Type != type)
            return;
        // Makes the offer one-time: later counts of this type ask nothing until OfferNext
        // subscribes again.
        Role.Get<QuestLog>().taskInfoCallBack.Remove(handler);

        // The previous question may still wait for the end of a fight.
        SystemPrompt.Withdraw(question);
        // With 3 of 5 done, the question names 2 remaining; with 5 of 5, none is asked.
        if (count.Done < count.Total)
            SystemPrompt.ShowPlayerQuestion(question, UtilTools.FormatWith(TextManager.GetUIString(question), count.Total - count.Done),
                () => UIManager.CreatePanel(panel), answerSeconds: double.PositiveInfinity);
    }
}
