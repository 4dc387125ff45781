using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Tells the server that the role walks by itself (1), or no longer (0).</summary>
    public void ChangeFindRoadState(int state) => QuestLog.OnLogicSetAutoWalkState(state);

    /// <summary>Stops walking behind a convoy.</summary>
    public void BreakFollowConvoy() => Get<Convoys>().BreakFollowConvoy();

    /// <summary>The world looks different to who changes his group: he sees the people of his time of the story.</summary>
    public void ShowChangeGroupEff(bool bInGroup, bool ignor)
    {
        if (GameSceneManager.bInBattleGuideScene())
            return;
        ScreenDistortion.GetInstance().OrNull()?.StartDistortion();
        SpecialCullingManager.ChangeTaskNpcLayer(!bInGroup);
    }
}
