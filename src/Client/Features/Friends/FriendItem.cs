using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>A row in the lists of players: a <see cref="PersonRow"/> that can also show how close a friend is.</summary>
[Layout("PeoplePage/Panel/List/People/Person")]
public sealed class FriendItem : PersonRow
{
    /// <param name="friend">Null hides the intimacy.</param>
    public void ShowIntimacy(FriendRecordItem? friend)
    {
        Need("Friendship").Active = friend != null;
        if (friend == null)
            return;
        var next = TemplateManager.GetTemplateData<IntimacyLevelUpData>()?.Find(friend.intimacyLevel);
        bool isFull = next == null
            || TemplateManager.GetTemplateData<IntimacyLevelUpData>()!.IsMaxIntimacy(friend.intimacyLevel, friend.intimacyExp);
        Need<Text>("IntimacyLevel").Content = $"{friend.intimacyLevel}";
        Need<Text>("IntimacyExp").Content = isFull ? "MAX" : $"{friend.intimacyExp:N0}/{next!.Exp:N0}";
        Need<Slider>("IntimacySlider").Value = isFull ? 1 : (float)friend.intimacyExp / next!.Exp;
    }

    /// <summary>Shows a sworn friend: the kind of the bond, the title, and a button that calls for help, with its cooldown.</summary>
    public void ShowSworn(FriendRecordItem friend)
    {
        string title = friend.appellation.Length > 0 ? Text.Escape(friend.appellation) : "";
        if (BondText(friend) is { } bond)
            title = $"{LabelTool.GreenString(TextManager.GetUIString(bond))}\n{title}".TrimEnd('\n');
        var help = new SystemBtnItem(TextManager.GetUIString("SwornPanel_CallOne"), () => CallHelp(friend));
        Show(friend.Card, title, help);
        ShowIntimacy(friend);
        Mark(false);
        var label = Need<Text>("Side/Button1/Text");
        CountDown.Stop(label);
        if (friend.sowrnAisTime > UtilTools.tick)
            CountDown.Until(label, friend.sowrnAisTime,
                static left => left < 1 ? TextManager.GetUIString("SwornPanel_CallOne") : UtilTools.TimeFormatWithoutHour(left));
    }

    private static void CallHelp(FriendRecordItem friend)
    {
        if (friend.online != 1)
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("SwornFriendNoOnline"), Text.Escape(friend.name)));
        else if (friend.sowrnAisTime <= UtilTools.tick)
            Friendships.OnClientFindHelper(friend.name);
    }

    /// <summary>The text key of the bond; null if the friendship level has none.</summary>
    private static string? BondText(FriendRecordItem friend)
    {
        string kind = friend.sex == ObjectManager.mRole?.sex ? "JieYi" : "JieYuan";
        return friend.intimacyLevel switch
        {
            >= 15 and <= 20 => $"SwornPanel_15-20{kind}",
            >= 21 and <= 25 => $"SwornPanel_20-25{kind}",
            >= 26 and <= 30 => $"SwornPanel_26-30{kind}",
            _ => null,
        };
    }

    public void Mark(bool isMarked) => Node.GetComponent<Button>()!.IsChosen = isMarked;
}
