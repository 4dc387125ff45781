/*
 * Mirrors the record table of the treasure draw when the role enters, and registers the handler
 * for the server's treasure messages.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Treasures that are drawn.</summary>
public sealed class SnatchTreasures : RoleFeature
{
    public readonly SnatchTreasureRecordData SnatchTreasureData = new();

    public override void OnEnter()
    {
        Mirror(SnatchTreasureData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SNATCH_TREASURE, OnResceiveSnatchTreasureMsg);
    }

    private void OnResceiveSnatchTreasureMsg(MessageValues read) => Unbuilt.Here();
}
