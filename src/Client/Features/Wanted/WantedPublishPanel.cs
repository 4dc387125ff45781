using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Wanted;

/// <summary>Sets a bounty on an enemy.</summary>
public sealed class WantedPublishPanel : PanelLogic
{
    /// <summary>Fills in who was chosen.</summary>
    public void SeleceCallbeck(FriendRecordItem? enemy) => Unbuilt.Here();
}
