namespace Orrin.Client.Features.RedPacket;

/// <summary>A red packet out of which shares can be taken.</summary>
public sealed class RedPacketInfo
{
    public string uid = "";
    public SendRPType type = SendRPType.MAX_RED_PACKET_TYPE_NUM;

    /// <summary>Who has sent it; for one of the game's own, the key of a text.</summary>
    public string playerName = "";

    /// <summary>How many shares are left.</summary>
    public int residualCount;

    /// <summary>What whoever takes a share has to say; empty when it is given freely.</summary>
    public string passwordStr = "";

    /// <summary>The good wishes that come with one that is given freely.</summary>
    public string messageStr = "";

    /// <summary>Whether the player can still take something out of it.</summary>
    public bool IsOpenTo(RedPackets player) => residualCount > 0 && !player.HasTaken(uid);
}
