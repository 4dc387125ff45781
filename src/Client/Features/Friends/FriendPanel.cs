using Orrin.Client.Features.Social;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;

namespace Orrin.Client.Features.Friends;

/// <summary>The window of friends and letters.</summary>
public sealed class FriendPanel : FramePanel
{
    /// <summary>The page that a link opens, by the second number in the link.</summary>
    private static readonly FriendPanelTab[] s_linkedPages =
        [friendRecommond, friend, friendApply, friendRecommond, enemy, nearby, blackList, apprentice, sworn, ancounter];

    public static readonly LinkTarget Links = new(nameof(FriendPanel), static link =>
    {
        if (link.Number == (int)SocialTab.Mail)
            ShowMail();
        else
            Show(s_linkedPages.ElementAtOrDefault(link[1]));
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

    /// <summary>Pages that open above the others.</summary>
    public enum Overlay
    {
        Gift = 100,
        History = 101,
    }

    /// <summary>If a letter waits, shows the letters first, unless the window opens with a certain page.</summary>
    protected override void OnOpen(params object?[] showParams)
    {
        if (showParams is [] && ObjectManager.mRole?.Get<Mails>().NeedsAttention == true)
            Pages!.Open((int)SocialTab.Mail);
    }

    protected override void OnRole(CRoleObject role)
    {
        var letters = role.Get<Mails>();
        letters.updateMail.Add(this, ShowDot);
        ShowDot(letters);
    }

    private void ShowDot(Mails letters) => Pages!.SetDot((int)SocialTab.Mail, letters.NeedsAttention);

    public static void Show(FriendPanelTab entry = friend) => Open<FriendPanel>((int)SocialTab.Friend, (int)entry);

    public static void ShowMail() => Open<FriendPanel>((int)SocialTab.Mail);

    /// <summary>Lets the player choose a gift for a friend.</summary>
    public static void SendGift(FriendRecordItem friend) =>
        UIManager.CreatePanel<FriendPanel>(window => window.Pages!.Open<SendGiftPage>(page => page.Show(friend)));

    public static void ShowGiftHistory() => Open<FriendPanel>((int)Overlay.History);

    /// <summary>Shows the help text with this key.</summary>
    public static void ShowTips(string key) => SystemPrompt.ShowMsgBox("", TextManager.GetString(key));
}
