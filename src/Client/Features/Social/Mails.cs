/*
 * Keeps the role's letters in step with the server. Requests leave through Send, and answers
 * arrive in OnMailMessageCallback; letters change only when an answer says so. Fetching takes two
 * steps: the server announces a number, which goes back in a second request, and then sends the
 * list. Texts and attachments come later, letter by letter, and are written into the same
 * MailData. Handlers that change letters raise updateMail, on which views redraw. Message values
 * are consumed as they are read, so the order of the reads must match the order in which the
 * server sends them.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine.MailMsg;

namespace Orrin.Client.Features.Social;

/// <summary>The player's letters, in the server's order.</summary>
public sealed class Mails : RoleFeature
{
    private const int NewMailSound = 123;
    private const int Succeeded = 1;

    /// <summary>The number of values for a letter in the list. Servers may add more.</summary>
    private const int Columns = 7;

    /// <summary>
    /// Keyed by the letter's id. Only OnGetMailList adds to it, and a removal keeps the order of
    /// the rest.
    /// </summary>
    private readonly OrderedDictionary<string, MailData> _letters = [];
    /// <summary>
    /// Three places let the notices 1 and 2 serve as indexes directly. A number outside 0 to 2
    /// throws.
    /// </summary>
    private readonly bool[] _revengeNotices = new bool[3];

    /// <summary>After "take all", the first empty answer to "delete all" shows no notice.</summary>
    private bool _hasTakenAll;

    /// <summary>
    /// A live view, not a copy: positions shift as soon as a letter is removed.
    /// </summary>
    public IReadOnlyList<MailData> mMailsData => _letters.Values;

    /// <summary>There is an unread letter, or one with attachments to take.</summary>
    public bool NeedsAttention => _letters.Values.Any(static letter => letter.IsUnread || letter.HasItemsLeft);

    public Listeners<Mails> newMailReceive { get; } = new();

    /// <summary>Raised when letters come, change or go.</summary>
    public Listeners<Mails> updateMail { get; } = new();

    /// <summary>Raised when the text of a letter has arrived.</summary>
    public Listeners<MailData> MailRead { get; } = new();

    /// <summary>Raised with the number of a revenge notice, 1 or 2, that appears or disappears.</summary>
    public Listeners<int> RevengeChange { get; } = new();

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, OnMailMessageCallback);

    public override void OnReady() => RequestMailData();

    /// <summary>Requests the letters. The server first sends their number.</summary>
    public static void RequestMailData() => Send(MAIL_SUB_MSG_UNREAD_MAIL);

    /// <summary>Asks for a letter's text.</summary>
    public static void Read(MailData letter) => Send(MAIL_SUB_MSG_READ, letter.index);

    /// <summary>Takes a letter's attachments.</summary>
    public static void Take(MailData letter) => Send(MAIL_SUB_MSG_PICK, letter.index);

    /// <summary>
    /// The letter stays in the list until the server reports success.
    /// </summary>
    public static void Delete(MailData letter) => Send(MAIL_SUB_MSG_DELETE, letter.index);

    /// <summary>Takes the attachments of all letters.</summary>
    public void TakeAll()
    {
        if (_letters.Count == 0)
            return;
        // Uses the flags from the list, so it also works for letters whose text has not arrived.
        if (!_letters.Values.Any(static letter => letter.HasItemsLeft))
        {
            ShowNotice("MailPanel_NoAttachment");
            return;
        }
        _hasTakenAll = true;
        Send(MAIL_SUB_MSG_PICK_ALL);
    }

    /// <summary>Deletes the letters that are read and have no more attachments, after a confirmation.</summary>
    public void DeleteAll()
    {
        if (_letters.Count == 0)
            return;
        // Refuses only if every letter still has attachments; a single one without them is enough
        // to ask. Which letters go is up to the server, whose answer names them.
        if (_letters.Values.All(static letter => letter.HasItemsLeft))
            ShowNotice("MailPanel_HasAttachmentCanNotDelete");
        else
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MailPanel_DeleteAllTips"), PromptType.Style.CANCEL_OK,
                static _ => Send(MAIL_SUB_MSG_DELETE_ALL));
    }

    public MailData? Find(string index) => _letters.GetValueOrDefault(index);

    public bool IsRevengeShown(int notice) => _revengeNotices[notice];

    /// <summary>Shows or hides one of the two notices of revenge in the main window.</summary>
    /// <param name="index">1 or 2.</param>
    public void SetMainpanelTip(int index, bool shown)
    {
        // Several letters can match the same notice, and listeners hear only of a real change.
        if (_revengeNotices[index] == shown)
            return;
        _revengeNotices[index] = shown;
        RevengeChange.Raise(index);
    }

    /// <summary>
    /// The kind of message goes in front of the values, just as the callback reads it first from an
    /// answer.
    /// </summary>
    private static void Send(MessageDefine.MailMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, [message, .. values]);

    private static void ShowNotice(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);

    private void OnMailMessageCallback(MessageValues message)
    {
        switch ((MessageDefine.MailMsg)message.Int())
        {
            case MAIL_SUB_MSG_UNREAD_MAIL:
                // The value after the kind is skipped; the one behind it is the number, which is
                // sent back after a 1.
                Send(MAIL_SUB_MSG_RETRIEVE, 1, message.Skip().Int());
                break;
            case MAIL_SUB_MSG_RETRIEVE:
                OnGetMailList(message);
                break;
            case MAIL_SUB_MSG_DELETE:
                string deleted = message.Text();
                // For deleting and taking, the result follows the id, so the id has to be read
                // even when the server refuses. For reading a letter, the result comes first.
                if (message.Int() == Succeeded)
                    RemoveMail(deleted);
                break;
            case MAIL_SUB_MSG_DELETE_ALL:
                OnDeleteAllMails(message.List(message.Text));
                break;
            case MAIL_SUB_MSG_PICK:
                string emptied = message.Text();
                if (message.Int() == Succeeded)
                    OnGetAttachments(emptied);
                break;
            case MAIL_SUB_MSG_PICK_ALL:
                // Tuple elements are evaluated from left to right, so the three reads yield id,
                // money and items in that order.
                OnGetAllAttachments(message.List(() => (message.Text(), message.Text(), message.Text())));
                break;
            case MAIL_SUB_MSG_READ:
                if (message.Int() == Succeeded)
                    OnReadMail(message);
                break;
            case MAIL_SUB_MSG_NEW_MAIL:
                SoundControl.PlayUIAudio(NewMailSound);
                // The message itself brings no letter. It comes with the list requested here, so
                // listeners of newMailReceive can't rely on finding it yet.
                RequestMailData();
                newMailReceive.Raise(this);
                break;
        }
    }

    /// <summary>Letters that are known already keep their text, which the list doesn't have.</summary>
    private void OnGetMailList(MessageValues message)
    {
        // The number of letters, and then the number of values for each of them.
        int count = message.Int(), stride = message.Int();
        var letters = new List<MailData>();
        for (int i = 0; i < count && message.HasMore; i++)
        {
            // Letters without an id share this key, and only one of them gets into the dictionary
            // below.
            string index = message.Text() is { Length: > 0 } given ? given : "ErrorFlag";
            var letter = _letters.GetValueOrDefault(index) ?? new() { index = index };
            (letter.sender, letter.listTime, letter.title) = (message.Text(), message.Long(), message.Text());

            // After a long absence, the time in the list can be later than that of the letter.
            letter.sendTime = letter.existTime > 0 ? letter.sendTime : letter.listTime;
            (letter.isRead, letter.hasAttachment, letter.isReceived) = (message.Int(), message.Int(), message.Int());
            // Skips values that this client doesn't know. With a stride of 9, two are skipped, so
            // that the next letter starts at its own id.
            for (int more = Columns; more < stride && message.HasMore; more++)
                message.Skip();
            letters.Add(letter);
        }

        // Cleared only now, because the loop above looks up known letters here. Letters that the
        // server no longer lists disappear, and the new order applies.
        _letters.Clear();
        // A repeated id is dropped, and its title is not checked for a notice.
        foreach (var letter in letters)
            if (_letters.TryAdd(letter.index, letter))
                CheckMainpanelTip(letter.title);
        updateMail.Raise(this);
    }

    private void RemoveMail(string index)
    {
        if (_letters.Remove(index))
            updateMail.Raise(this);
    }

    private void OnDeleteAllMails(List<string> deleted)
    {
        // An empty answer means that nothing was deleted. After "take all", the first one is
        // silent and resets the flag, and a second one shows the notice. An answer with letters
        // leaves the flag as it is.
        if (deleted.Count == 0 && !_hasTakenAll)
            ShowNotice("MailPanel_NoMailDelete");
        if (deleted.Count == 0)
            _hasTakenAll = false;
        foreach (string index in deleted)
            _letters.Remove(index);
        updateMail.Raise(this);
    }

    private void OnGetAttachments(string index)
    {
        if (Find(index) is { } letter)
        {
            // This answer has only the id and the result, so the award is made from the money and
            // items that the letter already holds.
            letter.isReceived = 1;
            ShowAward(letter.GetAttachments());
        }
        updateMail.Raise(this);
    }

    private void OnGetAllAttachments(List<(string Index, string Capital, string Items)> emptied)
    {
        var all = new List<PackDataViewBaseItem>();
        // Here the answer brings the contents too, so letters that were never opened count in the
        // award. They become read as well. Ids that are not in the list add nothing.
        foreach (var (index, capital, items) in emptied)
        {
            if (Find(index) is not { } letter)
                continue;
            (letter.isReceived, letter.isRead, letter.capital, letter.items) = (1, 1, capital, items);
            CombineAward(all, letter.GetAttachments());
        }
        // The list is redrawn first; then one panel shows the sum of all letters.
        updateMail.Raise(this);
        ShowAward(all);
    }

    private void OnReadMail(MessageValues message)
    {
        // The letter can have gone while the request was under way; its answer is then dropped.
        if (Find(message.Text()) is not { } letter)
            return;
        (letter.sender, letter.existTime, letter.sendTime, letter.type) = (message.Text(), message.Long(), message.Long(), message.Int());
        (letter.title, letter.text, letter.capital, letter.items) = (message.Text(), message.Text(), message.Text(), message.Text());
        (letter.isRead, letter.isReceived) = (message.Int(), message.Int());
        updateMail.Raise(this);
        MailRead.Raise(letter);
    }

    private static void ShowAward(List<PackDataViewBaseItem> award)
    {
        if (award.Count > 0)
            TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.mailReward);
    }

    /// <summary>Adds up items of the same kind.</summary>
    private static void CombineAward(List<PackDataViewBaseItem> all, List<PackDataViewBaseItem> more)
    {
        // The first item of a kind stays and takes on the amounts of the others: 3 and 5 with the
        // same id become one entry of 8.
        foreach (var item in more)
            if (all.Find(known => known.itemInfo?.strID == item.itemInfo?.strID) is { } same)
                same.stackNumber += item.stackNumber;
            else
                all.Add(item);
    }

    private void CheckMainpanelTip(string title)
    {
        // An empty title would be found in any string, and so would raise a notice.
        if (title.Length == 0)
            return;
        // The title is looked for within the configured string, not the other way round, so one
        // string can cover several titles. A title found in both raises only the first notice.
        // Nothing is hidden here.
        if (GameConfigManager.GetStrVal("RevengeStr1")?.Contains(title, StringComparison.Ordinal) == true)
            SetMainpanelTip(1, true);
        else if (GameConfigManager.GetStrVal("RevengeStr2")?.Contains(title, StringComparison.Ordinal) == true)
            SetMainpanelTip(2, true);
    }
}
