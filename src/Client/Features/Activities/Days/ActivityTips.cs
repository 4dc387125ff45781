using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Hints at what the role could do beside its quests: at most two at a time, those of the lowest level first.</summary>
public sealed class ActivityTips : RoleFeature
{
    private const int Slots = 2;

    private readonly List<ActivityTip> _showingTips = [];

    /// <summary>What the player has done doesn't come again while he stays.</summary>
    private readonly HashSet<int> _done = [];

    public IReadOnlyList<ActivityTip> Showing => _showingTips;

    /// <summary>Tells that there are other hints.</summary>
    public Listeners<ActivityTips> Changed { get; } = new();

    public override void OnReady()
    {
        Role.Get<Functions>().onFunctionOpen.Add(this, OnFunctionOpen);
        Role.Changes(ObjPropDefine.PropVipLevel).Add(this, _ => CreatActivityTip());
        Role.Changes(ObjPropDefine.PropLevel).Add(this, _ => CreatActivityTip());
        CreatActivityTip();
    }

    /// <summary>The player has done what a hint led to: others take its place.</summary>
    public void CompleteActivity(ActivityTip tip)
    {
        _done.Add(tip.ID);
        _showingTips.Remove(tip);
        CreatActivityTip();
    }

    /// <summary>Fills the places that are free.</summary>
    private void CreatActivityTip()
    {
        var activities = Role.Get<DailyActivities>();
        _showingTips.AddRange((TemplateManager.GetTemplateData<ActivityTipData>()?.GetAll() ?? [])
            .Where(tip => !_done.Contains(tip.ID) && !_showingTips.Contains(tip) && activities.ActivityIsOpen(tip.ActivityID))
            .OrderBy(static tip => tip.Level)
            .Take(Slots - _showingTips.Count)
            .ToArray());
        Changed.Raise(this);
    }

    /// <summary>A function that brings a hint may bring one that comes before the others.</summary>
    private void OnFunctionOpen(FuncActivityTpl? hint)
    {
        if (hint == null)
            return;
        _showingTips.Clear();
        CreatActivityTip();
    }
}
