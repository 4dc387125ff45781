using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Letters to roles, there or away. What comes with one stays in it until its reader has room.</summary>
public sealed class Letters : IFeature
{
    /// <summary>Of those that hold nothing. What somebody has still to take out neither goes away nor takes their room.</summary>
    private const int Most = 100;
    private const int Columns = 7;
    private const int Failed = 0;
    private const int Succeeded = 1;
    private const int HoldsSomething = 2;

    /// <summary>Whoever was away for so long finds all that waited for him, and has at least as long to take it.</summary>
    private static readonly TimeSpan s_aLongTime = TimeSpan.FromDays(7);

    private sealed class Letter
    {
        public string Index { get; set; } = "";
        public string Sender { get; set; } = "";
        public long Time { get; set; }

        /// <summary>Its reader was away, so it is kept for so much longer than others. What it says is from then, though.</summary>
        public long Longer { get; set; }
        public string Title { get; set; } = "";
        public string Text { get; set; } = "";
        public string Awards { get; set; } = "";

        /// <summary>What is special about the one piece that comes with it, see <see cref="Parcel"/>.</summary>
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
        void On(MailMsg about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, about, answer);
        void OnOne(MailMsg about, Action<Player, Letter> answer) => On(about, (player, request) =>
        {
            string index = request.Text();
            if (Of(player).Find(letter => letter.Index == index) is { } letter)
                answer(player, letter);
            else
                // It has grown too old since its reader got the list.
                Tell(player, MailMsg.MAIL_SUB_MSG_DELETE, index, Succeeded);
        });

        features.OnArriving(Keep);
        On(MailMsg.MAIL_SUB_MSG_UNREAD_MAIL, static (player, _) => Tell(player, MailMsg.MAIL_SUB_MSG_UNREAD_MAIL,
            Of(player).Count(static letter => !letter.IsRead), Of(player).Count));
        On(MailMsg.MAIL_SUB_MSG_RETRIEVE, static (player, _) => Tell(player, MailMsg.MAIL_SUB_MSG_RETRIEVE,
            [Of(player).Count, Columns, .. Of(player).SelectMany(Describe)]));
        On(MailMsg.MAIL_SUB_MSG_PICK_ALL, static (player, _) => TakeAll(player));
        On(MailMsg.MAIL_SUB_MSG_DELETE_ALL, static (player, _) => DeleteAll(player));
        OnOne(MailMsg.MAIL_SUB_MSG_READ, Read);
        OnOne(MailMsg.MAIL_SUB_MSG_PICK,
            static (player, letter) => Tell(player, MailMsg.MAIL_SUB_MSG_PICK, letter.Index, Take(player, letter) ? Succeeded : Failed));
        OnOne(MailMsg.MAIL_SUB_MSG_DELETE, static (player, letter) =>
        {
            if (letter.HoldsAward)
                Notices.Tell(player, "letter_full");
            else
                Of(player).Remove(letter);
            Tell(player, MailMsg.MAIL_SUB_MSG_DELETE, letter.Index, letter.HoldsAward ? HoldsSomething : Succeeded);
        });
    }

    /// <summary>Sends a letter, which is there at once, or when its reader comes.</summary>
    /// <param name="title">The key of a text.</param>
    /// <param name="text">The key of another one, and what stands in its places, between commas. Null for the one that is called like the
    /// title, with "_text" behind it.</param>
    /// <param name="awards">What comes with it, see <see cref="Awards"/>.</param>
    /// <param name="package">What is special about it, if that is a single piece.</param>
    public static void Send(Player to, string title, string? text = null, string awards = "", string sender = "", string package = "")
    {
        // Travellers never open theirs.
        if (to.Traveller is not null)
            return;
        Box box = to.Notes<Box>();
        List<Letter> empty = box.Letters.FindAll(static letter => !letter.HoldsAward);
        if (empty.Count >= Most)
            box.Letters.Remove(empty.FindLast(static letter => letter.IsRead) ?? empty[^1]);
        box.Letters.Insert(0, new Letter { Index = $"{++box.Received}", Sender = sender, Time = to.World.Seconds, Title = title,
            Text = text ?? $"{title}_text", Awards = awards, Package = package });
        Tell(to, MailMsg.MAIL_SUB_MSG_NEW_MAIL);
    }

    /// <summary>Whatever would be too old now, or soon, only because its reader was away, is kept as if it had come today.</summary>
    private static void Keep(Player player)
    {
        if (Homecomings.AbsenceOf(player) < s_aLongTime)
            return;
        long oldest = player.World.Seconds + (long)s_aLongTime.TotalSeconds - player.World.Constant("MailExistTime");
        foreach (Letter letter in player.Notes<Box>().Letters
            .Where(letter => (letter.HoldsAward || !letter.IsRead) && letter.Time + letter.Longer < oldest))
            letter.Longer = player.World.Seconds - letter.Time;
    }

    /// <summary>What somebody has earned and left behind comes in one letter. Nothing comes without any.</summary>
    public static void SendLeft(Player to, string title, IEnumerable<string> awards)
    {
        string all = string.Join(',', awards);
        if (all.Length > 0)
            Send(to, title, awards: all);
    }

    /// <summary>Without those that are too old.</summary>
    private static List<Letter> Of(Player player)
    {
        List<Letter> letters = player.Notes<Box>().Letters;
        if (player.World.Constant("MailExistTime") is > 0 and var lasts)
            letters.RemoveAll(letter => letter.Time + letter.Longer + lasts < player.World.Seconds);
        return letters;
    }

    /// <summary>Clients reckon from its time how long it is still there. Whoever reads it learns when it was written.</summary>
    private static object[] Describe(Letter letter) =>
        [letter.Index, letter.Sender, letter.Time + letter.Longer, letter.Title, letter.IsRead, letter.Awards.Length > 0, letter.IsTaken];

    private static void Read(Player player, Letter letter)
    {
        letter.IsRead = true;
        (string money, string things) = Content(player, letter);
        Tell(player, MailMsg.MAIL_SUB_MSG_READ,
            Succeeded, letter.Index, letter.Sender, player.World.Constant("MailExistTime") + letter.Longer, letter.Time, 0,
            letter.Title, letter.Text, money, things, letter.IsRead, letter.IsTaken);
    }

    /// <summary>
    /// As clients read it: money as "name:amount,name:amount", things as "id|count&amp;id|count", and for equipment its quality and
    /// what is special about it.
    /// </summary>
    private static (string Money, string Things) Content(Player player, Letter letter)
    {
        (Dictionary<string, int> money, string things) = Awards.Sort(letter.Awards);
        return (string.Join(',', money.Select(static coin => $"{coin.Key}:{coin.Value}")),
            string.Join('&', TemplateUtilTools.FormatKeyNumber(things, [','], [':'])
                .Select(thing => Bag.Row(player, thing.Key) is EquipItemInfo piece
                    ? $"{thing.Key}|{piece.iColorLevel}|||0"
                    : $"{thing.Key}|{thing.Value}")));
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
        Notices.Tell(player, Bag.Full);
        return false;
    }

    /// <summary>All for which there is room, also behind one that is too large.</summary>
    private static void TakeAll(Player player)
    {
        // What he takes may bring him another letter.
        Letter[] waiting = [.. Of(player).Where(static letter => letter.HoldsAward)];
        Letter[] taken = [.. waiting.Where(letter => Bag.CanGive(player, letter.Awards, notice: null) && Take(player, letter))];
        if (taken.Length < waiting.Length)
            Notices.Tell(player, Bag.Full);
        Tell(player, MailMsg.MAIL_SUB_MSG_PICK_ALL, [taken.Length,
            .. taken.SelectMany(letter => (object[])[letter.Index, Content(player, letter).Money, Content(player, letter).Things])]);
    }

    private static void DeleteAll(Player player)
    {
        Letter[] done = [.. Of(player).Where(static letter => letter.IsRead && !letter.HoldsAward)];
        Of(player).RemoveAll(done.Contains);
        Tell(player, MailMsg.MAIL_SUB_MSG_DELETE_ALL, [done.Length, .. done.Select(static letter => letter.Index)]);
    }

    private static void Tell(Player player, MailMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, [about, .. values]);
}
