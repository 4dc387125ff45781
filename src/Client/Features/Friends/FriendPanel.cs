using Orrin.Client.Quests.Links;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;

namespace Orrin.Client.Features.Friends;

/// <summary>The people whom the player knows, and his letters. What it shows are pages of their own.</summary>
public sealed class FriendPanel : FramePanel
{
    /// <summary>Links count the entries from the top.</summary>
    private static readonly FriendPanelTab[] s_entries = [friendRecommond, friend, friendApply, friendRecommond, enemy, nearby, blackList, apprentice, sworn, ancounter];

    public static readonly LinkTarget Links = new(nameof(FriendPanel), static link =>
    {
        if (link.Number == (int)SocialTab.Mail)
            ShowMail();
        else
            Show(s_entries.ElementAtOrDefault(link[1]));
    });

    public enum SocialTab
    {
        Friend = 0,
        Mail = 1,
    }

    public enum FriendPanelTab
    {
        friend = 0,
        enemy = 1,
        nearby = 2,
        blackList = 4,
        friendApply = 5,
        friendRecommond = 6,
        apprentice = 7,
        sworn = 8,
        ancounter = 9,
    }

    public static void Show(FriendPanelTab entry = friend) => Open<FriendPanel>((int)SocialTab.Friend, (int)entry);

    public static void ShowMail() => Open<FriendPanel>((int)SocialTab.Mail);
}
