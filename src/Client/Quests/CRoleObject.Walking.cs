using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Called with 1 when the role begins to walk or fight by itself, and with 0 when it no longer does.</summary>
    public void ChangeFindRoadState(int state) => QuestLog.OnLogicSetAutoWalkState(state);

    public void BreakFollowConvoy() => Get<Convoys>().BreakFollowConvoy();

    /// <summary>Shows that the role has entered or left a phase of the story.</summary>
    public void ShowChangeGroupEff(bool bInGroup, bool ignor)
    {
        if (GameSceneManager.bInBattleGuideScene())
            return;
        ScreenDistortion.GetInstance().OrNull()?.StartDistortion();
        SpecialCullingManager.ChangeTaskNpcLayer(!bInGroup);
    }
}
