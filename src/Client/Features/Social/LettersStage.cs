/*
 * Plays the mail server for the letters window. It registers answers to four kinds of request and
 * then opens the mail tab; the answers must be in place first, because the page requests letters
 * when it has none. A letter's id is its position in s_letters, which is how a request to read
 * finds its entry.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using static Orrin.Data.Protocol.MessageDefine.MailMsg;

namespace Orrin.Client.Features.Social;

/// <summary>Four letters, two of them with attachments.</summary>
public sealed class LettersStage : PanelStage
{
    /// <summary>
    /// The third letter has markup, a placeholder and an extra comma in what a player could write,
    /// to try out escaping and splitting. The last one has about 0.02 of 30 days left, some 1,728
    /// seconds.
    /// </summary>
    private static readonly (string Title, string Words, string Sender, string Money, string Things, double DaysAgo)[] s_letters =
    [
        ("letter_welcome", "letter_welcome_text,Wei Lan", "Old Wei", "CapitalCopper:500", "Item1010001|3", 0.1),
        ("letter_sword", "letter_sword_text", "Tea Seller Hua", "", "Equip3105001|2|||0&Item2010001|5", 1),
        ("letter_name", "letter_name_text,<b>{0},x", "<i>Quill", "", "", 4),
        ("letter_gossip", "letter_gossip_text", "Bren Ashdown", "", "", 29.98),
    ];

    protected override void Open()
    {
        SampleRole.Enter();
        // Sends the list at once, without announcing a number first: the count, 7 values per
        // letter, and then those values in the order in which Mails reads them.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MAIL_SUB_MSG_UNREAD_MAIL,
            static _ => Say(MAIL_SUB_MSG_RETRIEVE, [s_letters.Length, 7, .. s_letters.Index().SelectMany(
                static letter => (object[])[$"{letter.Index}", letter.Item.Sender, TimeOf(letter.Item.DaysAgo), letter.Item.Title, 0,
                    letter.Item.Things.Length > 0 ? 1 : 0, 0])]));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MAIL_SUB_MSG_READ, static request =>
        {
            string index = request.Text();
            var (title, words, sender, money, things, daysAgo) = s_letters[int.Parse(index, null)];
            // The first 1 reports success. The lifetime of 2,592,000 seconds is 30 days, and the
            // last two values mean read and not yet received.
            Say(MAIL_SUB_MSG_READ, 1, index, sender, 2_592_000L, TimeOf(daysAgo), 0, title, words, money, things, 1, 0);
        });
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MAIL_SUB_MSG_PICK,
            static request => Say(MAIL_SUB_MSG_PICK, request.Text(), 1));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MAIL_SUB_MSG_DELETE,
            static request => Say(MAIL_SUB_MSG_DELETE, request.Text(), 1));
        FriendPanel.ShowMail();
    }

    private static long TimeOf(double daysAgo) => UtilTools.tick - (long)(daysAgo * 86_400);

    private static void Say(MessageDefine.MailMsg message, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, [message, .. values]);
}
