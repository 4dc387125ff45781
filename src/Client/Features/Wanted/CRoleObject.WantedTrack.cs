
namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The bounty that the role is after, and where it was seen.</summary>
    public MessageDefine.WantedTrackData? WantedTrackData => Unbuilt.Here<MessageDefine.WantedTrackData?>(null);
}
