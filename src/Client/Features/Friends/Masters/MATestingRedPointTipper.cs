using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Friends;

/// <summary>The trial of a graduate is over, and its award waits.</summary>
[RedDot(typeof(FriendRedPointTipper), 1)]
public sealed class MATestingRedPointTipper() : RPTTreeNode(Kind.MATestingRedPointTipper)
{
    private const string Timer = "MATesting";

    private int _mineIndex;

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Mentoring>().masterApprenticeFightReccord.Changed);
        UpdateOn(role.Get<Mentoring>().masterApprenticeReccord.Changed);
        UpdateOn(UtilTools.CorrectionTime);
    }

    /// <summary>
    /// Checks again when the next trial ends. Trials with players who have left the list of masters and apprentices don't count: their
    /// award can't be taken.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role)
    {
        var bonds = role.Get<Mentoring>();
        var trials = bonds.masterApprenticeFightReccord.GetValueList()
            .FindAll(trial => trial.bGetAward == 0 && bonds.masterApprenticeReccord.GetMAItem(trial.apprenticeName) != null);
        var running = trials.Where(static trial => trial.testEndTime > UtilTools.tick).Select(static trial => trial.testEndTime).ToArray();
        TimerManager.Destroy($"{Timer}{_mineIndex}");
        if (running.Length > 0)
            TimerManager.AddDelayTimer($"{Timer}{++_mineIndex}", running.Min() - UtilTools.tick + 1, _ => ForceRefresh());
        return running.Length < trials.Count;
    }
}
