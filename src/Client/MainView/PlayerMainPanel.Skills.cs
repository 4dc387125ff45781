namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;

    /// <summary>Shows what can be done on an escort cart.</summary>
    public void SetEscortSkillState(bool isShown, bool isLeader) => Unbuilt.Here();

    /// <summary>Follows the leader of the team, or no more.</summary>
    public void SetFollowState(bool follows) => Unbuilt.Here();
}
