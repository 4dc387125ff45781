/*
 * Shows the role's letters as a list beside the chosen letter, and passes the player's wishes on
 * to Mails. OnRole subscribes UpdateMailData to updateMail, so the server's answers redraw both
 * halves. The choice is kept as an id, which is looked up again at each redraw. Choosing a letter
 * also requests its text, so a new letter is drawn twice: at once with what the list knows, and
 * again when the text has arrived. MailRow draws one entry and reports clicks through the callback
 * it is given, which is Choose.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>The player's letters: the list, and the chosen letter with its attachments.</summary>
[Page(typeof(FriendPanel), FriendPanel.SocialTab.Mail, "FriendPanel_Mail", TabName = "MailModuleTab", NodePath = "MailModule")]
public sealed class LettersPage : Page
{
    private const float ButtonCooldownSeconds = 1;

    private IReadOnlyList<MailData> _letters = [];

    /// <summary>The id of the letter that is shown, or requested.</summary>
    private string _chosen = "";

    private static Mails? Letters => ObjectManager.mRole?.Get<Mails>();

    private RecyclingList List => Need<RecyclingList>("ScrollView");

    protected override void OnInit()
    {
        CreateRowPool<MailRow>(Need("Mail"));
        BindButton(Need<Button>("BtnGet"), () => DoWithChosen(Mails.Take), coolTime: ButtonCooldownSeconds);
        BindButton(Need<Button>("BtnDelete"), () => DoWithChosen(Mails.Delete), coolTime: ButtonCooldownSeconds);
        BindButton(Need<Button>("GetAllAttachment"), static () => Letters?.TakeAll(), coolTime: ButtonCooldownSeconds);
        BindButton(Need<Button>("DeleteAll"), static () => Letters?.DeleteAll(), coolTime: ButtonCooldownSeconds);
    }

    protected override void OnRole(CRoleObject role)
    {
        var mails = role.Get<Mails>();
        mails.updateMail.Add(this, UpdateMailData);
        // A later list with a matching title can show these notices again.
        mails.SetMainpanelTip(1, false);
        mails.SetMainpanelTip(2, false);
        LoopScrollManager.Clear(List);
        // The answer comes through updateMail. Until then, the call below draws the empty state.
        if (mails.mMailsData.Count == 0)
            Mails.RequestMailData();
        UpdateMailData(mails);
    }

    protected internal override Button FindEnterButton() => Need<Button>("BtnGet");

    protected override void OnClose() => AwardCells.Recycle(Need("Awards"));

    private void DoWithChosen(Action<MailData> action)
    {
        // The id is looked up at the moment of the click, so nothing is sent for a letter that has
        // gone in the meantime.
        if (Letters?.Find(_chosen) is { } letter)
            action(letter);
    }

    private void UpdateMailData(Mails mails)
    {
        // Either condition is enough to draw: only a page that is neither opened nor active in the
        // tree is skipped.
        if (!IsOpened && !Node.ActiveInTree)
            return;
        _letters = mails.mMailsData;
        bool hasAny = _letters.Count > 0;
        Need("MailDesc").Active = hasAny;
        Need("LeftNull").Active = Need("RightNull").Active = !hasAny;
        ShowRows<MailRow>(List, _letters.Count, (row, index) => row.Show(_letters[index], _letters[index].index == _chosen, Choose));
        // Only Show may run for a letter that is still there. Choose would request its text, the
        // answer would raise updateMail, and that would lead back here without end. If the chosen
        // letter is gone, the first one takes its place.
        if (mails.Find(_chosen) is { } letter)
            Show(letter);
        else if (hasAny)
            Choose(_letters[0]);
    }

    private void Choose(MailData letter)
    {
        // Must be set before the rows are refreshed, because they compare their letter's id with
        // it to mark the chosen one.
        _chosen = letter.index;
        Mails.Read(letter);
        LoopScrollManager.RefreshData(List);
        Show(letter);
    }

    /// <summary>Shows what the list knows until the text has arrived.</summary>
    private void Show(MailData letter)
    {
        // The list fills neither field, so either one shows that the full letter has arrived. The
        // second covers a letter whose text is empty.
        bool isLoaded = letter.text.Length > 0 || letter.existTime > 0;
        var attachments = letter.isReceived == 0 && isLoaded ? letter.GetAttachments() : [];
        Need<Text>("STitle").Content = TextManager.GetSysString(letter.title);
        Need<Text>("STime").Content = UtilTools.ConvertSecsToSecend(letter.sendTime);
        Need<Text>("SContant").Content = isLoaded && letter.text.Length > 0 ? letter.Words : "";
        Need("HaveAttachments").Active = attachments.Count > 0;
        // Before the text has arrived, neither of the two nodes is shown, since the attachments
        // are still unknown.
        Need("NotHaveAttachments").Active = attachments.Count == 0 && isLoaded;
        Need<Button>("BtnGet").Usable = letter.HasItemsLeft;
        AwardCells.Show(Need("Awards"), attachments);
    }
}

/// <summary>A letter in the list.</summary>
[Layout("LettersPage/Panel/ScrollView/Mail")]
public sealed class MailRow : SubPanelLogic
{
    public void Show(MailData letter, bool isChosen, Action<MailData> choose)
    {
        Open();
        Need<Text>("MailTitle").Content = TextManager.GetSysString(letter.title);
        Need("status").Active = letter.IsUnread;
        Need("HasItem").Active = letter.HasItemsLeft;
        BindTextFormat(Need<Text>("From"), "MailPanel_From",
            Text.Escape(letter.sender.Length > 0 ? letter.sender : TextManager.GetUIString("MailPanel_Nobody")));
        Need<Text>("Time").Content = UtilTools.ConvertSecsToDay(letter.sendTime);
        // Counts from listTime, when the letter came, not from when it was written. The inner
        // limit keeps a letter dated ahead of the client's clock from showing more than the full
        // time.
        Need<Text>("Prompt").Content = TimeLeft(
            GameConfigManager.GetIntVal("MailExistTime") - Math.Max(0, UtilTools.tick - letter.listTime));
        var button = Node.GetComponent<Button>()!;
        button.IsChosen = isChosen;
        BindButton(button, () => choose(letter), ButtonAniType.none);
    }

    private static string TimeLeft(long seconds)
    {
        // The two largest units are shown: 93,600 seconds give 1 day and 2 hours, 5,400 give 1
        // hour and 30 minutes. Below an hour there is a fixed text, which an expired letter gets
        // too, as its negative rest becomes 0.
        UtilTools.ConvertSecondToDate(Math.Max(0, seconds), out int days, out int hours, out int minutes, out _);
        return days > 0 ? UtilTools.FormatWith(TextManager.GetUIString("MailPanel_LeftTimeDay"), days, hours)
            : hours > 0 ? UtilTools.FormatWith(TextManager.GetUIString("MailPanel_LeftTimeHour"), hours, minutes)
            : TextManager.GetUIString("MailPanel_LessThenOneHour");
    }
}
