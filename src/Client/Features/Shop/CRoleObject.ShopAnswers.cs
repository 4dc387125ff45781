using Orrin.Framework.Values;

namespace Orrin.Client.Role;

// Answers and news of the server.
public partial class CRoleObject
{
    public void OnAuctionMsgReceive(int id, ValueList args, object? context) => Unbuilt.Here();
}
