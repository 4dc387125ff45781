namespace Orrin.Client.Features.Friends;

/// <summary>The player's friends, foes and masters.</summary>
public sealed partial class FriendPanel : PanelLogic
{
    /// <summary>The page of masters and apprentices, once it was opened.</summary>
    public SubMAPanel? subMAPanel;
}

/// <summary>Masters and apprentices.</summary>
public sealed partial class SubMAPanel : SubPanelLogic
{
    public void InitMasterInfo() => Unbuilt.Here();
}
