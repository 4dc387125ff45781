using static Orrin.Client.Features.RedPacket.RedPackets;

namespace Orrin.Client.Features.RedPacket;

/// <summary>The texts of red packets. Those of players are shown as they are, those of the game itself contain keys.</summary>
internal static class RedPacketWords
{
    /// <summary>Whether the packet contains gold. The others contain copper.</summary>
    public static bool IsGold(string sender) => sender == SYSTEMREDPACKET4;

    public static string SenderOf(string sender) => IsFromGame(sender) ? TextManager.GetUIString(sender) : Text.Escape(sender);

    /// <summary>The greeting, or the phrase to say.</summary>
    public static string MessageOf(string sender, string message, string phrase)
    {
        string text = phrase.Length > 0 ? phrase : message;
        return !IsFromGame(sender) ? Text.Escape(text)
            : text.Split(',') is [var value, var key] ? UtilTools.FormatWith(TextManager.GetSysString(key), value)
            : TextManager.GetSysString(text);
    }

    internal static bool IsFromGame(string sender) => sender.Contains(SYSTEMREDPACKET);
}
