using static Orrin.Client.Features.RedPacket.RedPackets;

namespace Orrin.Client.Features.RedPacket;

/// <summary>How red packets are shown: what players have written as it stands, what the game itself says by keys of texts.</summary>
internal static class RedPacketWords
{
    /// <summary>All others hold copper.</summary>
    public static bool IsGold(string sender) => sender == SYSTEMREDPACKET4;

    public static string SenderOf(string sender) => IsOfGame(sender) ? TextManager.GetUIString(sender) : Text.Escape(sender);

    /// <summary>The good wishes, or what one has to say.</summary>
    public static string Of(string sender, string message, string phrase)
    {
        string words = phrase.Length > 0 ? phrase : message;
        return !IsOfGame(sender) ? Text.Escape(words)
            : words.Split(',') is [var value, var key] ? UtilTools.FormatWith(TextManager.GetSysString(key), value)
            : TextManager.GetSysString(words);
    }

    internal static bool IsOfGame(string sender) => sender.Contains(SYSTEMREDPACKET);
}
