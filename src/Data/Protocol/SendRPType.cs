namespace Orrin.Data.Protocol;

/// <summary>Who may take a share of a red packet.</summary>
public enum SendRPType
{
    WORLD_RED_PACKET = 0,
    NATION_RED_PACKET = 1,
    GUILD_RED_PACKET = 2,
    MAX_RED_PACKET_TYPE_NUM = 3,
}
