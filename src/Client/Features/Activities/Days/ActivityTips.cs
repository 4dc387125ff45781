using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The hints at activities in the quest tracker, at most two at a time.</summary>
public sealed class ActivityTips : RoleFeature
{
    private const int TipSlots = 2;

    private readonly List<ActivityTip> _showingTips = [];

    /// <summary>Completed hints don't return in this scene.</summary>
    private readonly HashSet<int> _done = [];

    public IReadOnlyList<ActivityTip> Showing => _showingTips;

    /// <summary>Raised when the hints may have changed.</summary>
    public Listeners<ActivityTips> Changed { get; } = new();

    public override void OnReady()
    {
        Role.Get<Functions>().onFunctionOpen.Add(this, OnFunctionOpen);
        Role.Changes(ObjPropDefine.PropVipLevel).Add(this, _ => CreatActivityTip());
        Role.Changes(ObjPropDefine.PropLevel).Add(this, _ => CreatActivityTip());
        CreatActivityTip();
    }

    /// <summary>Removes a hint whose activity the player has done.</summary>
    public void CompleteActivity(ActivityTip tip)
    {
        _done.Add(tip.ID);
        _showingTips.Remove(tip);
        CreatActivityTip();
    }

    /// <summary>Fills the free slots.</summary>
    private void CreatActivityTip()
    {
        var activities = Role.Get<DailyActivities>();
        _showingTips.AddRange((TemplateManager.GetTemplateData<ActivityTipData>()?.GetAll() ?? [])
            .Where(tip => !_done.Contains(tip.ID) && !_showingTips.Contains(tip) && activities.ActivityIsOpen(tip.ActivityID))
            .OrderBy(static tip => tip.Level)
            .Take(TipSlots - _showingTips.Count)
            .ToArray());
        Changed.Raise(this);
    }

    /// <summary>A newly unlocked function may have a hint that precedes the current ones.</summary>
    private void OnFunctionOpen(FuncActivityTpl? function)
    {
        if (function == null)
            return;
        _showingTips.Clear();
        CreatActivityTip();
    }
}
