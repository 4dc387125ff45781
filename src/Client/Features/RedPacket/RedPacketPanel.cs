namespace Orrin.Client.Features.RedPacket;

/// <summary>Who may take a share of a red packet.</summary>
public enum SendRPType
{
    WORLD_RED_PACKET = 0,
    NATION_RED_PACKET = 1,
    GUILD_RED_PACKET = 2,
    MAX_RED_PACKET_TYPE_NUM = 3,
}

/// <summary>The red packets that others have sent.</summary>
public sealed partial class RedPacketPanel : PanelLogic
{
    public void OpenTab(SendRPType type) => Unbuilt.Here();
}
