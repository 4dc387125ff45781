using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Letters to roles, online or offline. Attachments for which the receiver has no room stay in the letter.</summary>
public sealed class Letters : IFeature
{
    /// <summary>Letters with attachments don't count, and are never removed to make room.</summary>
    private const int MaxLetters = 100;
    private const int ColumnCount = 7;
    private const int Failed = 0;
    private const int Succeeded = 1;
    private const int HasAttachments = 2;

    private static readonly TimeSpan s_longAbsence = TimeSpan.FromDays(7);

    private sealed class Letter
    {
        public string Index { get; set; } = "";
        public string Sender { get; set; } = "";
        public long Time { get; set; }

        /// <summary>Seconds by which the letter is kept longer because the receiver was away.</summary>
        public long Longer { get; set; }
        public string Title { get; set; } = "";
        public string Text { get; set; } = "";
        public string Awards { get; set; } = "";

        /// <summary>The properties of an item from the auction house, see <see cref="Parcel"/>.</summary>
        public string Package { get; set; } = "";
        public bool IsRead { get; set; }
        public bool IsTaken { get; set; }
        public bool HoldsAward => Awards.Length > 0 && !IsTaken;
    }

    /// <summary>The latest letter comes first.</summary>
    private sealed class Box
    {
        public int Received { get; set; }
        public List<Letter> Letters { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(MailMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, message, handler);
        void OnOne(MailMsg message, Action<Player, Letter> handler) => On(message, (player, request) =>
        {
            string index = request.Text();
            if (Of(player).Find(letter => letter.Index == index) is { } letter)
                handler(player, letter);
            else
                // The letter was removed after the client had got the list.
                SendMessage(player, MailMsg.MAIL_SUB_MSG_DELETE, index, Succeeded);
        });

        features.OnEntering(ProlongAfterAbsence);
        On(MailMsg.MAIL_SUB_MSG_UNREAD_MAIL, static (player, _) => SendMessage(player, MailMsg.MAIL_SUB_MSG_UNREAD_MAIL,
            Of(player).Count(static letter => !letter.IsRead), Of(player).Count));
        On(MailMsg.MAIL_SUB_MSG_RETRIEVE, static (player, _) => SendMessage(player, MailMsg.MAIL_SUB_MSG_RETRIEVE,
            [Of(player).Count, ColumnCount, .. Of(player).SelectMany(Describe)]));
        On(MailMsg.MAIL_SUB_MSG_PICK_ALL, static (player, _) => TakeAll(player));
        On(MailMsg.MAIL_SUB_MSG_DELETE_ALL, static (player, _) => DeleteAll(player));
        OnOne(MailMsg.MAIL_SUB_MSG_READ, Read);
        OnOne(MailMsg.MAIL_SUB_MSG_PICK,
            static (player, letter) => SendMessage(player, MailMsg.MAIL_SUB_MSG_PICK, letter.Index,
                Take(player, letter) ? Succeeded : Failed));
        OnOne(MailMsg.MAIL_SUB_MSG_DELETE, static (player, letter) =>
        {
            if (letter.HoldsAward)
                Notices.Show(player, "letter_full");
            else
                Of(player).Remove(letter);
            SendMessage(player, MailMsg.MAIL_SUB_MSG_DELETE, letter.Index, letter.HoldsAward ? HasAttachments : Succeeded);
        });
    }

    /// <summary>Sends a letter. Offline players find it at their next login.</summary>
    /// <param name="title">The key of a text.</param>
    /// <param name="text">The key of the letter's text and its arguments, separated by commas. Null for the key of the title with "_text"
    /// appended.</param>
    /// <param name="awards">The attachments, see <see cref="Awards"/>.</param>
    /// <param name="package">The properties of an item from the auction house.</param>
    public static void Send(Player receiver, string title, string? text = null, string awards = "", string sender = "", string package = "")
    {
        // Travellers don't read letters.
        if (receiver.Traveller is not null)
            return;
        Box box = receiver.Notes<Box>();
        List<Letter> empty = box.Letters.FindAll(static letter => !letter.HoldsAward);
        if (empty.Count >= MaxLetters)
            box.Letters.Remove(empty.FindLast(static letter => letter.IsRead) ?? empty[^1]);
        box.Letters.Insert(0, new Letter { Index = $"{++box.Received}", Sender = sender, Time = receiver.World.UnixTime, Title = title,
            Text = text ?? $"{title}_text", Awards = awards, Package = package });
        SendMessage(receiver, MailMsg.MAIL_SUB_MSG_NEW_MAIL);
    }

    /// <summary>
    /// After a long absence, unread letters and attachments that have expired, or soon will, are kept as if they had come today.
    /// </summary>
    private static void ProlongAfterAbsence(Player player)
    {
        if (OfflineAwards.AbsenceOf(player) < s_longAbsence)
            return;
        long oldest = player.World.UnixTime + (long)s_longAbsence.TotalSeconds - player.World.Constant("MailExistTime");
        foreach (Letter letter in player.Notes<Box>().Letters
            .Where(letter => (letter.HoldsAward || !letter.IsRead) && letter.Time + letter.Longer < oldest))
            letter.Longer = player.World.UnixTime - letter.Time;
    }

    /// <summary>Sends one letter with all awards that a player hasn't collected, if there are any.</summary>
    public static void SendUncollected(Player receiver, string title, IEnumerable<string> awards)
    {
        string joined = string.Join(',', awards);
        if (joined.Length > 0)
            Send(receiver, title, awards: joined);
    }

    /// <summary>The player's letters, without expired ones.</summary>
    private static List<Letter> Of(Player player)
    {
        List<Letter> letters = player.Notes<Box>().Letters;
        if (player.World.Constant("MailExistTime") is > 0 and var lifetime)
            letters.RemoveAll(letter => letter.Time + letter.Longer + lifetime < player.World.UnixTime);
        return letters;
    }

    /// <summary>
    /// The row of a letter in the list. From the time in this row, clients compute when the letter expires. They get the real date when
    /// they open the letter.
    /// </summary>
    private static object[] Describe(Letter letter) =>
        [letter.Index, letter.Sender, letter.Time + letter.Longer, letter.Title, letter.IsRead, letter.Awards.Length > 0, letter.IsTaken];

    private static void Read(Player player, Letter letter)
    {
        letter.IsRead = true;
        (string money, string items) = Content(player, letter);
        SendMessage(player, MailMsg.MAIL_SUB_MSG_READ,
            Succeeded, letter.Index, letter.Sender, player.World.Constant("MailExistTime") + letter.Longer, letter.Time, 0,
            letter.Title, letter.Text, money, items, letter.IsRead, letter.IsTaken);
    }

    /// <summary>
    /// In the format of clients: money as "name:amount,name:amount", items as "id|count&amp;id|count", equipment with its quality in place
    /// of the count, and with its attributes.
    /// </summary>
    private static (string Money, string Items) Content(Player player, Letter letter)
    {
        (Dictionary<string, int> money, string items) = Awards.Split(letter.Awards);
        return (string.Join(',', money.Select(static currency => $"{currency.Key}:{currency.Value}")),
            string.Join('&', TemplateUtilTools.FormatKeyNumber(items, [','], [':'])
                .Select(item => Bag.FindRow(player, item.Key) is EquipItemInfo piece
                    ? $"{item.Key}|{piece.iColorLevel}|{Parcel.AttributesOf(letter.Package)}"
                    : $"{item.Key}|{item.Value}")));
    }

    private static bool Take(Player player, Letter letter)
    {
        if (!letter.HoldsAward || !(letter.Package.Length > 0 ? TakePiece(player, letter) : Awards.TryGive(player, letter.Awards)))
            return false;
        return letter.IsRead = letter.IsTaken = true;
    }

    private static bool TakePiece(Player player, Letter letter)
    {
        (string id, int count) = TemplateUtilTools.ParseKeyNumber(letter.Awards);
        if (Parcel.Unpack(player, id, count, letter.Package))
            return true;
        Notices.Show(player, Bag.FullText);
        return false;
    }

    /// <summary>Takes all attachments that fit in the bag, also after one that doesn't.</summary>
    private static void TakeAll(Player player)
    {
        // Taking an attachment may send the player another letter, which changes the list.
        Letter[] pending = [.. Of(player).Where(static letter => letter.HoldsAward)];
        Letter[] taken = [.. pending.Where(letter => Bag.CanGive(player, letter.Awards, notice: null) && Take(player, letter))];
        if (taken.Length < pending.Length)
            Notices.Show(player, Bag.FullText);
        SendMessage(player, MailMsg.MAIL_SUB_MSG_PICK_ALL, [taken.Length,
            .. taken.SelectMany(letter => (object[])[letter.Index, Content(player, letter).Money, Content(player, letter).Items])]);
    }

    private static void DeleteAll(Player player)
    {
        Letter[] deleted = [.. Of(player).Where(static letter => letter.IsRead && !letter.HoldsAward)];
        Of(player).RemoveAll(deleted.Contains);
        SendMessage(player, MailMsg.MAIL_SUB_MSG_DELETE_ALL, [deleted.Length, .. deleted.Select(static letter => letter.Index)]);
    }

    private static void SendMessage(Player player, MailMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, [message, .. values]);
}
