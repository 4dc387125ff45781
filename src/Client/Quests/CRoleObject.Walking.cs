using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Tells the server whether the role walks or fights by itself: 1 for yes, 0 for no.</summary>
    public void ChangeFindRoadState(int state) => QuestLog.OnLogicSetAutoWalkState(state);

    public void BreakFollowConvoy() => Get<Convoys>().BreakFollowConvoy();

    /// <summary>
    /// Shows that the role has entered or left a phase of the story: the screen is distorted for a moment, and the NPCs that the scene
    /// itself has placed are hidden or shown again.
    /// </summary>
    public void ShowChangeGroupEff(bool bInGroup, bool ignor)
    {
        if (GameSceneManager.bInBattleGuideScene())
            return;
        ScreenDistortion.GetInstance().OrNull()?.StartDistortion();
        SpecialCullingManager.ChangeTaskNpcLayer(!bInGroup);
    }
}
