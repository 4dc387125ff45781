using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>Somebody in the lists of friends and foes: a <see cref="PersonRow"/> that also shows how far a friendship has grown.</summary>
[Layout("PeoplePage/Panel/List/People/Person")]
public sealed class FriendItem : PersonRow
{
    /// <param name="friend">Null hides it.</param>
    public void ShowFriendship(FriendRecordItem? friend)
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

    /// <summary>A sworn friend: what binds the two, his title, and a call for his help, which has to rest after each time.</summary>
    public void ShowSworn(FriendRecordItem friend)
    {
        string title = friend.appellation.Length > 0 ? Text.Escape(friend.appellation) : "";
        if (BondOf(friend) is { } bond)
            title = $"{LabelTool.GreenString(TextManager.GetUIString(bond))}\n{title}".TrimEnd('\n');
        var help = new SystemBtnItem(TextManager.GetUIString("SwornPanel_CallOne"), () => CallHelp(friend));
        Show(friend.Card, title, help);
        ShowFriendship(friend);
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

    /// <summary>What the two are to each other, by how dear they are; null below level 15.</summary>
    private static string? BondOf(FriendRecordItem friend)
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

    /// <summary>Sets him off from the others.</summary>
    public void Mark(bool isMarked) => Node.GetComponent<Button>()!.IsChosen = isMarked;
}
