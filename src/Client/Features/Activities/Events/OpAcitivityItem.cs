/*
 * Fills one row of an operator event's goals from two tables that share the key "event_goal": one
 * gives the progress of the conditions, the other the state that picks the button. Show keeps both
 * numbers, so that the button bound once in OnInit claims the goal shown last.
 */
using Orrin.Client.Features.Character;
using static Orrin.Client.Messages.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>A goal of an event, with its conditions, the player's progress and the award.</summary>
[Layout("OpActivityPage/OpAcitivityItem")]
public sealed class OpAcitivityItem : SubPanelLogic
{
    private int _activity;
    private int _goal;

    public void Show(int activity, OpActivityChildInfo goal)
    {
        (_activity, _goal) = (activity, goal.id);
        Open();
        AwardCells.Show(Need("AwardList"), AwardManager.ConvertToList(goal.awardId));
        if (ObjectManager.mRole?.Get<OpActivities>() is not { } events)
            return;
        string key = $"{activity}_{goal.id}";
        var progress = events.opActivityDoingRecordData.GetValue(key).GetCurProgress();
        // Conditions are matched to progress by position, and those without an entry are left out.
        // With progress 3 at position 0 only, and targets 5 and 10, one line appears, ending in
        // "(3/5)".
        Need<Text>("awardDesc").Content = string.Join('\n', goal.conditionList.Index()
            .Where(condition => progress.ContainsKey(condition.Index))
            .Select(condition => $"{condition.Item.desc} ({progress[condition.Index]}/{condition.Item.targetValue})"));
        // 0 can be taken, 1 is taken, -1 is not complete. Another value hides all three nodes.
        int state = events.opActivityCompleteRecordData.GetValue(key).GetState();
        Need("receiveBtn").Active = state == 0;
        Need("haveReceiveBtn").Active = state == 1;
        Need("notCompleteBtn").Active = state == -1;
    }

    protected override void OnInit() =>
        BindButton(Need<Button>("receiveBtn"), () => OpActivities.OnLogicAcceptOpActAward(_activity, _goal), coolTime: 0.5f, isClear: true);

    protected override void OnClose() => AwardCells.Recycle(Need("AwardList"));
}
