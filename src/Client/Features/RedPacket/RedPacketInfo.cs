namespace Orrin.Client.Features.RedPacket;

/// <summary>A red packet in the server's list, also one without shares left.</summary>
public sealed class RedPacketInfo
{
    public string uid = "";
    public SendRPType type = SendRPType.MAX_RED_PACKET_TYPE_NUM;

    /// <summary>The sender. For the game's own packets, the key of a text.</summary>
    public string playerName = "";

    /// <summary>How many shares are left.</summary>
    public int residualCount;

    /// <summary>The phrase that players must say for a share; empty for none.</summary>
    public string passwordStr = "";

    /// <summary>The greeting of a packet without a phrase.</summary>
    public string messageStr = "";

    /// <summary>Whether the player can still take a share.</summary>
    public bool IsOpenTo(RedPackets player) => residualCount > 0 && !player.HasTaken(uid);
}
