using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// The talents of partners: sought by chance, learned from books, and locked for gold. Some places are open from the start.
/// </summary>
internal sealed class Talents : IFeature
{
    private const int Places = 8;
    private const int OpenFromStart = 3;
    private const int Gift = 0, State = 1, Place = 2;
    private const int Locked = 1, Open_ = 1;

    /// <summary>
    /// Talents that were paid for, until the player has decided, as "partner:talent,talent;partner:talent". Those of whom the player
    /// has looked at last come first: only of these do clients know, and he decides about them.
    /// </summary>
    private const string Found = "PetTalentsFound";

    public void Register(FeatureTable features)
    {
        features.OnReady(Remind);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP, Seek);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP_SAVE, Decide);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_ENGRAVE, Lock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_LEARN, Learn);
    }

    /// <summary>What a partner brings with him.</summary>
    public static void Give(Partner partner)
    {
        string[] own = partner.Player.World.Tables.Get<PartnerGiftMainData>().GetPartnerGifts(partner.Id) ?? [];
        for (int place = 0; place < Places; place++)
            partner.Gifts.Add(place < OpenFromStart ? own.ElementAtOrDefault(place) ?? "" : "", 0, place < OpenFromStart ? Open_ : 0);
    }

    /// <summary>Opens one more place with a talent in it, and tells which; an empty text when all are open.</summary>
    public static string Open(Partner partner)
    {
        int place = partner.Gifts.Find(Place, 0);
        if (place < 0 || Draw(partner, [.. partner.Gifts.Rows.Select(static row => (string)row[Gift])]).FirstOrDefault() is not { } found)
            return "";
        partner.Gifts.Set(place, Gift, found);
        partner.Gifts.Set(place, Place, Open_);
        AddToFound(partner, found);
        return found;
    }

    /// <summary>What still waits for the player's decision fills the new place too, so that he compares like with like.</summary>
    private static void AddToFound(Partner partner, string gift)
    {
        string[] waiting = Waiting(partner.Player);
        int own = Array.FindIndex(waiting, found => found.StartsWith(partner.Id + ":", StringComparison.Ordinal));
        if (own < 0)
            return;
        string[] all = waiting[own][(partner.Id.Length + 1)..].Split(',');
        if (Array.Exists(all, other => KindOf(partner, other) == KindOf(partner, gift)))
            gift = Draw(partner, all).FirstOrDefault() ?? "";
        waiting[own] += "," + gift;
        partner.Player.Set(Found, string.Join(';', waiting));
        Remind(partner.Player);
    }

    /// <summary>How strong a partner is with his talents. How much each of them does stands in its description.</summary>
    public static (Might Might, int Health) Improve(Partner partner, Might might, int health)
    {
        SkillDescPackData numbers = partner.Player.World.Tables.Get<SkillDescPackData>();
        foreach (object[] row in partner.Gifts.Rows)
        {
            int amount = TemplateUtilTools.IntParse(numbers.Find((string)row[Gift])?.strA ?? "");
            switch (KindOf(partner, (string)row[Gift]))
            {
                case Kind.Attack:
                    might = might with { LeastAttack = Raised(might.LeastAttack), MostAttack = Raised(might.MostAttack) };
                    break;
                case Kind.Health:
                    health = Raised(health);
                    break;
                case Kind.Hit:
                    might = might with { Hit = might.Hit + Odds.PointsFor(amount / 100.0, partner.Level) };
                    break;
                case Kind.Miss:
                    might = might with { Miss = Odds.PointsFor(Odds.Share(might.Miss, partner.Level) + (amount / 100.0), partner.Level) };
                    break;
                case Kind.Critical:
                    might = might with { Luck = might.Luck + amount };
                    break;
                case Kind.LessDamage:
                    might = might with { LessDamage = might.LessDamage + amount };
                    break;
                case Kind.LifeTheft:
                    might = might with { LifeTheft = might.LifeTheft + amount };
                    break;
            }

            int Raised(int value) => value * (100 + amount) / 100;
        }
        return (might, health);
    }

    private static Kind KindOf(Partner partner, string gift) =>
        (Kind)(partner.Player.World.Tables.Get<PartnerGiftData>().GetTpl(gift)?.Type ?? 0);

    /// <summary>Talents that a partner can have besides others, in any order: one of each kind.</summary>
    private static IEnumerable<string> Draw(Partner partner, string[] known)
    {
        string[] possible = [.. partner.Player.World.Tables.Get<PartnerGiftMainData>().GetTpl(partner.Id)?.preGiftArray ?? []];
        Random.Shared.Shuffle(possible);
        return possible
            .DistinctBy(gift => KindOf(partner, gift))
            .Where(gift => !known.Any(other => KindOf(partner, other) == KindOf(partner, gift)));
    }

    private static void Seek(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner
            || player.World.Tables.Get<PartnerGiftMainData>().GetTpl(partner.Id) is not { } rules)
            return;
        int open = partner.Gifts.Rows.Count(row => (int)row[Place] == Open_);
        string[] kept = [.. partner.Gifts.Rows.Where(row => (int)row[State] == Locked).Select(row => (string)row[Gift])];
        if (kept.Length == open)
            Refusals.Note(player, "partner_talents_locked");
        if (kept.Length == open || Price.Pay(player, Currency.Copper, 0, rules.CostItem) != Payment.Done)
            return;
        string[] found = [.. kept, .. Draw(partner, kept).Take(open - kept.Length)];
        player.Set(Found, string.Join(';', [$"{partner.Id}:{string.Join(',', found)}",
            .. Waiting(player).Where(other => !other.StartsWith(partner.Id + ":", StringComparison.Ordinal))]));
        Training.Tell(player, SCPartnerMsg.PET_TALENT_GRASP_SUCCESS);
        Remind(player);
    }

    /// <summary>Who looks at a partner decides about his talents first.</summary>
    public static void Recall(Player player, string partner)
    {
        string[] waiting = Waiting(player);
        if (Array.FindIndex(waiting, found => found.StartsWith(partner + ":", StringComparison.Ordinal)) is not (> 0 and var place))
            return;
        player.Set(Found, string.Join(';', [waiting[place], .. waiting.Where((_, other) => other != place)]));
        Remind(player);
    }

    private static string[] Waiting(Player player) => player.Get(Found, "").Split(';', StringSplitOptions.RemoveEmptyEntries);

    private static void Remind(Player player)
    {
        if (Waiting(player) is [var latest, ..] && latest.Split(':') is [var id, var found] && Partner.Find(player, id) is { } partner)
            Training.Tell(player, SCPartnerMsg.PET_TALENT_GRASP_SHOW_SAVE_PANEL, id, string.Join(',', WithLocked(partner, found)));
    }

    /// <summary>
    /// What is in the open places once he keeps what he has found. Locked talents stay where they are, also those that he has locked since;
    /// the others come between them, but for their twins.
    /// </summary>
    private static string[] WithLocked(Partner partner, string found)
    {
        object[][] open = [.. partner.Gifts.Rows.Where(static row => (int)row[Place] == Open_)];
        Kind[] kept = [.. open.Where(static row => (int)row[State] == Locked).Select(row => KindOf(partner, (string)row[Gift]))];
        var fresh = new Queue<string>(found.Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Where(gift => !kept.Contains(KindOf(partner, gift))));
        return [.. open.Select(row => (int)row[State] != Locked && fresh.TryDequeue(out string? gift) ? gift : (string)row[Gift])];
    }

    private static void Decide(Player player, Request request)
    {
        bool keeps = request.Int() == 0;
        string[] waiting = Waiting(player);
        player.Set(Found, string.Join(';', waiting.Skip(1)));
        if (keeps && waiting is [var latest, ..] && latest.Split(':') is [var id, var found] && Partner.Find(player, id) is { } partner)
            Keep(player, partner, found);
        else
            Training.Tell(player, SCPartnerMsg.PET_TALENT_GRASP_CANCEL);
        Remind(player);
    }

    private static void Keep(Player player, Partner partner, string found)
    {
        Record gifts = partner.Gifts;
        var kept = new Queue<string>(WithLocked(partner, found));
        for (int row = 0; row < gifts.Count; row++)
        {
            if (gifts.Get<int>(row, Place) == Open_)
                gifts.Set(row, Gift, kept.Dequeue());
        }
        partner.Rate();
        Training.Tell(player, SCPartnerMsg.PET_TALENT_GRASP_SAVE_SUCCESS);
    }

    private static void Lock(Player player, Request request)
    {
        (string id, string gift, bool locks) = (request.Text(), request.Text(), request.Int() == 1);
        if (gift.Length == 0 || Partner.Find(player, id) is not { } partner || partner.Gifts.Find(Gift, gift) is not (>= 0 and int row)
            || partner.Gifts.Get<int>(row, State) == Locked == locks)
            return;
        int count = partner.Gifts.Rows.Count(other => (int)other[State] == Locked);
        string[] prices = player.World.Tables.Get<PartnerGiftMainData>().GetTpl(id)?.lockCapitalsArr ?? ["0"];
        int price = TemplateUtilTools.IntParse(prices[Math.Min(count, prices.Length - 1)]);
        if (locks && (count >= player.World.Constant("PartnerGiftMaxLockCount") || !Purse.PayGold(player, price)))
            return;
        partner.Gifts.Set(row, State, locks ? Locked : 0);
        Training.Tell(player, locks ? SCPartnerMsg.PET_TALENT_ENGRAVE_SUCCESS : SCPartnerMsg.PET_TALENT_UNENGRAVE_SUCCESS);
        Remind(player);
    }

    /// <summary>A talent takes the place of its twin, or else a free one. No other goes for it.</summary>
    private static void Learn(Player player, Request request)
    {
        (string id, string book) = (request.Text(), request.Text());
        if (Partner.Find(player, id) is not { } partner
            || player.World.Tables.Get<PartnerGiftData>().GetGiftsByBookID(book) is not [var gift, var twin]
            || partner.Gifts.Find(Gift, gift) >= 0)
            return;
        Record gifts = partner.Gifts;
        int place = gifts.Find(Gift, twin) is >= 0 and var same ? same
            : Enumerable.Range(0, gifts.Count)
                .FirstOrDefault(row => gifts.Get<int>(row, Place) == Open_ && gifts.Get<string>(row, Gift).Length == 0, -1);
        if (place < 0)
            Notices.Tell(player, "partner_talents_full");
        if (place < 0 || !Bag.TakeKind(player, book, 1))
            return;
        gifts.Set(place, Gift, gift);
        partner.Rate();
        Training.Tell(player, SCPartnerMsg.PET_TALENT_LEARN_SUCCESS);
        Remind(player);
    }

    /// <summary>What a talent is good for.</summary>
    private enum Kind
    {
        None = 0,
        Attack = 1,
        Health = 2,
        Hit = 3,
        Miss = 4,
        Critical = 5,
        LessDamage = 6,
        LifeTheft = 7,
    }
}
