using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Shows the activity hints in the quest tracker.</summary>
internal sealed class ActivityTipBlock : MainBlock
{
    private readonly List<ActivityTip> _shown = [];

    protected internal override void OnReady(CRoleObject role)
    {
        var tips = role.Get<ActivityTips>();
        tips.Changed.Add(this, Show);
        Show(tips);
    }

    protected internal override void OnLeave() => Remove([.. _shown]);

    /// <summary>This can run recursively, as a new hint may turn out to be done already.</summary>
    private void Show(ActivityTips tips)
    {
        Remove([.. _shown.Except(tips.Showing)]);
        foreach (var tip in tips.Showing.Except(_shown).ToArray())
        {
            _shown.Add(tip);
            PlayerMainPanel.Get<QuestTracker>()?.CreatActivityTip([tip]);
        }
    }

    private void Remove(ActivityTip[] tips)
    {
        foreach (var tip in tips)
        {
            _shown.Remove(tip);
            PlayerMainPanel.Get<QuestTracker>()?.RemoveActivityTip(tip);
        }
    }
}
