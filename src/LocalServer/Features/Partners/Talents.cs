using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// The talents of partners: drawn at random, learned from books, and locked for gold. Some slots are open from the start.
/// </summary>
internal sealed class Talents : IFeature
{
    private const int SlotCount = 8;
    private const int InitialSlotCount = 3;
    private const int GiftColumn = 0, StateColumn = 1, OpenColumn = 2;

    /// <summary>A locked talent in <see cref="StateColumn"/>, and an open slot in <see cref="OpenColumn"/>.</summary>
    private const int Locked = 1, Opened = 1;

    /// <summary>
    /// Drawn talents that await the player's decision, as "partner:talent,talent;partner:talent". Only the first entry is shown.
    /// </summary>
    private const string FoundProperty = "PetTalentsFound";

    public void Register(FeatureTable features)
    {
        features.OnSceneLoaded(SendPending);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP, SearchTalents);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP_SAVE, DecideTalents);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_ENGRAVE, LockTalent);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_LEARN, LearnTalent);
    }

    /// <summary>Adds the talents that a partner has from the start.</summary>
    public static void AddFirstTalents(Partner partner)
    {
        string[] gifts = partner.Player.World.Tables.Get<PartnerGiftMainData>().GetPartnerGifts(partner.Id) ?? [];
        for (int slot = 0; slot < SlotCount; slot++)
            partner.Gifts.Add(slot < InitialSlotCount ? gifts.ElementAtOrDefault(slot) ?? "" : "", 0, slot < InitialSlotCount ? Opened : 0);
    }

    /// <summary>Opens one more slot with a talent in it. Returns the talent, or an empty text if no slot or no talent is left.</summary>
    public static string OpenSlot(Partner partner)
    {
        int slot = partner.Gifts.Find(OpenColumn, 0);
        if (slot < 0
            || DrawTalents(partner, [.. partner.Gifts.Rows.Select(static row => (string)row[GiftColumn])])
                .FirstOrDefault() is not { } found)
            return "";
        partner.Gifts.Set(slot, GiftColumn, found);
        partner.Gifts.Set(slot, OpenColumn, Opened);
        AddToFound(partner, found);
        return found;
    }

    /// <summary>
    /// The partner now has one more talent, so drawn talents that await the player's decision also get one more, if any is left.
    /// </summary>
    private static void AddToFound(Partner partner, string gift)
    {
        string[] pending = PendingTalents(partner.Player);
        int index = Array.FindIndex(pending, found => found.StartsWith(partner.Id + ":", StringComparison.Ordinal));
        if (index < 0)
            return;
        string[] all = pending[index][(partner.Id.Length + 1)..].Split(',');
        if (Array.Exists(all, other => KindOf(partner, other) == KindOf(partner, gift)))
            gift = DrawTalents(partner, all).FirstOrDefault() ?? "";
        pending[index] += "," + gift;
        partner.Player.Set(FoundProperty, string.Join(';', pending));
        SendPending(partner.Player);
    }

    /// <summary>Applies a partner's talents to its combat stats and health. The amounts are in the talents' descriptions.</summary>
    public static (CombatStats Stats, int Health) ApplyTalents(Partner partner, CombatStats stats, int health)
    {
        SkillDescPackData numbers = partner.Player.World.Tables.Get<SkillDescPackData>();
        foreach (object[] row in partner.Gifts.Rows)
        {
            int amount = TemplateUtilTools.IntParse(numbers.Find((string)row[GiftColumn])?.strA ?? "");
            switch (KindOf(partner, (string)row[GiftColumn]))
            {
                case Kind.Attack:
                    stats = stats with { MinAttack = Raised(stats.MinAttack), MaxAttack = Raised(stats.MaxAttack) };
                    break;
                case Kind.Health:
                    health = Raised(health);
                    break;
                case Kind.Hit:
                    stats = stats with { Accuracy = stats.Accuracy + CombatFormulas.PointsFor(amount / 100.0, partner.Level) };
                    break;
                case Kind.Miss:
                    stats = stats with { Evasion = CombatFormulas.PointsFor(CombatFormulas.Share(stats.Evasion, partner.Level)
                        + (amount / 100.0), partner.Level) };
                    break;
                case Kind.Critical:
                    stats = stats with { CriticalChance = stats.CriticalChance + amount };
                    break;
                case Kind.LessDamage:
                    stats = stats with { DamageReduction = stats.DamageReduction + amount };
                    break;
                case Kind.LifeTheft:
                    stats = stats with { LifeSteal = stats.LifeSteal + amount };
                    break;
            }

            int Raised(int value) => value * (100 + amount) / 100;
        }
        return (stats, health);
    }

    private static Kind KindOf(Partner partner, string gift) =>
        (Kind)(partner.Player.World.Tables.Get<PartnerGiftData>().GetTpl(gift)?.Type ?? 0);

    /// <summary>Random talents that a partner can have besides the known ones, at most one of each kind.</summary>
    private static IEnumerable<string> DrawTalents(Partner partner, string[] known)
    {
        string[] possible = [.. partner.Player.World.Tables.Get<PartnerGiftMainData>().GetTpl(partner.Id)?.preGiftArray ?? []];
        Random.Shared.Shuffle(possible);
        return possible
            .DistinctBy(gift => KindOf(partner, gift))
            .Where(gift => !known.Any(other => KindOf(partner, other) == KindOf(partner, gift)));
    }

    private static void SearchTalents(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner
            || player.World.Tables.Get<PartnerGiftMainData>().GetTpl(partner.Id) is not { } rules)
            return;
        int open = partner.Gifts.Rows.Count(row => (int)row[OpenColumn] == Opened);
        string[] kept = [.. partner.Gifts.Rows.Where(row => (int)row[StateColumn] == Locked).Select(row => (string)row[GiftColumn])];
        if (kept.Length == open)
            Refusals.Note(player, "partner_talents_locked");
        if (kept.Length == open || Price.Pay(player, Currency.Copper, 0, rules.CostItem) != Payment.Done)
            return;
        string[] found = [.. kept, .. DrawTalents(partner, kept).Take(open - kept.Length)];
        player.Set(FoundProperty, string.Join(';', [$"{partner.Id}:{string.Join(',', found)}",
            .. PendingTalents(player).Where(other => !other.StartsWith(partner.Id + ":", StringComparison.Ordinal))]));
        Training.Send(player, SCPartnerMsg.PET_TALENT_GRASP_SUCCESS);
        SendPending(player);
    }

    /// <summary>Puts the pending talents of a partner first when the player looks at that partner.</summary>
    public static void ShowFirst(Player player, string partner)
    {
        string[] pending = PendingTalents(player);
        if (Array.FindIndex(pending, found => found.StartsWith(partner + ":", StringComparison.Ordinal)) is not (> 0 and var index))
            return;
        player.Set(FoundProperty, string.Join(';', [pending[index], .. pending.Where((_, other) => other != index)]));
        SendPending(player);
    }

    private static string[] PendingTalents(Player player) =>
        player.Get(FoundProperty, "").Split(';', StringSplitOptions.RemoveEmptyEntries);

    private static void SendPending(Player player)
    {
        if (PendingTalents(player) is [var latest, ..] && latest.Split(':') is [var id, var found]
            && Partner.Find(player, id) is { } partner)
            Training.Send(player, SCPartnerMsg.PET_TALENT_GRASP_SHOW_SAVE_PANEL, id, string.Join(',', MergeLocked(partner, found)));
    }

    /// <summary>
    /// The talents in the open slots if the player keeps the drawn ones. Locked talents keep their slots, also those locked since the draw.
    /// The drawn ones fill the other slots. A drawn one of the same kind as a locked one is left out.
    /// </summary>
    private static string[] MergeLocked(Partner partner, string found)
    {
        object[][] open = [.. partner.Gifts.Rows.Where(static row => (int)row[OpenColumn] == Opened)];
        Kind[] kept = [.. open.Where(static row => (int)row[StateColumn] == Locked)
            .Select(row => KindOf(partner, (string)row[GiftColumn]))];
        var drawn = new Queue<string>(found.Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Where(gift => !kept.Contains(KindOf(partner, gift))));
        return [.. open.Select(row => (int)row[StateColumn] != Locked && drawn.TryDequeue(out string? gift)
            ? gift
            : (string)row[GiftColumn])];
    }

    private static void DecideTalents(Player player, Request request)
    {
        bool keeps = request.Int() == 0;
        string[] pending = PendingTalents(player);
        player.Set(FoundProperty, string.Join(';', pending.Skip(1)));
        if (keeps && pending is [var latest, ..] && latest.Split(':') is [var id, var found] && Partner.Find(player, id) is { } partner)
            KeepTalents(player, partner, found);
        else
            Training.Send(player, SCPartnerMsg.PET_TALENT_GRASP_CANCEL);
        SendPending(player);
    }

    private static void KeepTalents(Player player, Partner partner, string found)
    {
        Record gifts = partner.Gifts;
        var kept = new Queue<string>(MergeLocked(partner, found));
        for (int row = 0; row < gifts.Count; row++)
        {
            if (gifts.Get<int>(row, OpenColumn) == Opened)
                gifts.Set(row, GiftColumn, kept.Dequeue());
        }
        partner.UpdateScore();
        Training.Send(player, SCPartnerMsg.PET_TALENT_GRASP_SAVE_SUCCESS);
    }

    private static void LockTalent(Player player, Request request)
    {
        (string id, string gift, bool locks) = (request.Text(), request.Text(), request.Int() == 1);
        if (gift.Length == 0 || Partner.Find(player, id) is not { } partner
            || partner.Gifts.Find(GiftColumn, gift) is not (>= 0 and int row)
            || partner.Gifts.Get<int>(row, StateColumn) == Locked == locks)
            return;
        int count = partner.Gifts.Rows.Count(other => (int)other[StateColumn] == Locked);
        string[] prices = player.World.Tables.Get<PartnerGiftMainData>().GetTpl(id)?.lockCapitalsArr ?? ["0"];
        int price = TemplateUtilTools.IntParse(prices[Math.Min(count, prices.Length - 1)]);
        if (locks && (count >= player.World.Constant("PartnerGiftMaxLockCount") || !Purse.PayGold(player, price)))
            return;
        partner.Gifts.Set(row, StateColumn, locks ? Locked : 0);
        Training.Send(player, locks ? SCPartnerMsg.PET_TALENT_ENGRAVE_SUCCESS : SCPartnerMsg.PET_TALENT_UNENGRAVE_SUCCESS);
        SendPending(player);
    }

    /// <summary>A learned talent replaces the same talent of the other grade, or else takes a free slot. No other talent is lost.</summary>
    private static void LearnTalent(Player player, Request request)
    {
        (string id, string book) = (request.Text(), request.Text());
        if (Partner.Find(player, id) is not { } partner
            || player.World.Tables.Get<PartnerGiftData>().GetGiftsByBookID(book) is not [var gift, var twin]
            || partner.Gifts.Find(GiftColumn, gift) >= 0)
            return;
        Record gifts = partner.Gifts;
        int slot = gifts.Find(GiftColumn, twin) is >= 0 and var same ? same
            : Enumerable.Range(0, gifts.Count)
                .FirstOrDefault(row => gifts.Get<int>(row, OpenColumn) == Opened && gifts.Get<string>(row, GiftColumn).Length == 0, -1);
        if (slot < 0)
            Notices.Show(player, "partner_talents_full");
        if (slot < 0 || !Bag.TakeItems(player, book, 1))
            return;
        gifts.Set(slot, GiftColumn, gift);
        partner.UpdateScore();
        Training.Send(player, SCPartnerMsg.PET_TALENT_LEARN_SUCCESS);
        SendPending(player);
    }

    /// <summary>What a talent improves.</summary>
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
