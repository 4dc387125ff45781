/*
 * Keeps one row per partner in PartnerRecord, with its state, its friendship and the friendship it
 * needs next. Visits and jousts both end in AddFriendship, which stops at the needed amount and
 * lets a locked partner join. Recruit takes the price and calls GivePartner, which creates the
 * item and starts the friendship again for the first star; JoinAfterQuests reaches GivePartner
 * without these steps. AddStar then spends full friendship on each further star. UpdateRecords
 * must have added the rows first, since GivePartner and AddFriendship use the row they find
 * without testing it.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Quests;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// Visits and contests raise the friendship that a partner needs to join, and later for stars. Some partners join after a quest. Levels and
/// skills are in <see cref="Training"/>, talents in <see cref="Talents"/>, the battle array in <see cref="Roster"/>, and fights in <see
/// cref="Companions"/>.
/// </summary>
public sealed class Partners : IFeature
{
    /// <summary>
    /// The values of StateColumn. A row goes from Locked to CanJoin in AddFriendship and to Joined
    /// in GivePartner, which a quest may reach directly from Locked.
    /// </summary>
    private const int Locked = 0, CanJoin = 1, Joined = 2;
    /// <summary>
    /// Column 0 holds the partner's id. The numbers must match the order of the values that
    /// UpdateRecords adds; the state is an int, but both friendship columns are long and must be
    /// written as long.
    /// </summary>
    private const int StateColumn = 1, FriendshipColumn = 2, NeededColumn = 3;
    /// <summary>
    /// The first number of a visit request. Any other number means an ordinary visit, paid with
    /// copper and an item.
    /// </summary>
    private const int CardVisit = 2;
    private const int JoustFriendship = 5;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Initialize);
        features.OnEntering(UpdateRecords);
        features.OnNewDay(ResetVisits);
        // Runs when the record of completed quests changes, so a partner can join as soon as the
        // quest is entered there.
        features.OnChanged(TaskCompleteRecordId, JoinAfterQuests);
        features.AddAttributes(FriendshipAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_VISIT, Visit);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_JOUST, Joust);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_ACTIVATE, Recruit);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_RISE_STAR, AddStar);
    }

    /// <summary>
    /// Does nothing for an id that the tables lack or a partner who has already joined, so a
    /// repeated call neither creates a second item nor resets the friendship.
    /// </summary>
    public static void GivePartner(Player player, string id)
    {
        if (player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } row || Partner.Find(player, id) is not null)
            return;
        Container partners = player.Container(VIEWPORT_PARTNER);
        // The unique id matters beyond this method: UpdateRecords removes partners that have none.
        Item item = partners.Put(partners.FreeSlot(),
            (ObjPropDefine.PropConfig, id), ("UniqueID", Guid.NewGuid().ToString("N")), ("Level", 1), ("StarLevel", 1),
            ("StepLevel", 0), ("Work", 0), ("WorkCD", 0L), ("PetScore", 0));
        var partner = new Partner(player, item);
        Talents.AddFirstTalents(partner);
        // Only the first skill is learned on joining. Learn doesn't pass a capacity, so the
        // container for skills must exist by now, as Initialize ensures.
        partner.Learn(row.skillArray[0]);

        // The row now measures the way to the next star. For example, a row with 300 of 300
        // friendship becomes Joined with 0 of whatever the table asks at star 1.
        Record states = player.Record(PartnerRecord);
        int state = states.Find(0, id);
        states.Set(state, StateColumn, Joined);
        states.Set(state, FriendshipColumn, 0L);
        states.Set(state, NeededColumn, (long)FriendshipForStar(player, id, 1));
        // Comes after the first talents and the skill, because the score adds up the rows of
        // talents that the partner has at this moment.
        partner.UpdateScore();
        Roster.AddPartner(player, id);
    }

    /// <summary>Whether the player has all partners, each with all stars and full friendship.</summary>
    public static bool HasAllAtMaximum(Player player) => player.World.Tables.Get<PartnerMainData>().GetPartnerMainTpls()
        .All(row => Partner.Find(player, row.partnerID) is { } partner && partner.Star >= row.maxStarLevel
            && IsFriendshipFull(player, row.partnerID));

    private static void Initialize(Player player)
    {
        // Passing the capacity allows these calls to create the containers, which GivePartner and
        // Learn later open without one.
        player.Container(VIEWPORT_PARTNER_SKILL, Partner.Capacity);
        player.Container(VIEWPORT_PARTNER, Partner.Capacity);
        ResetVisits(player);
        UpdateRecords(player);
    }

    /// <summary>
    /// Joust compares the first counter with its daily limit, and Visit the second, for visits by
    /// card only.
    /// </summary>
    private static void ResetVisits(Player player)
    {
        player.Set(ObjPropDefine.JoustNum, 0);
        player.Set(ObjPropDefine.CardVisitNum, 0);
    }

    /// <summary>Removes saved partners that lack a unique id, and adds a row for each partner that is new in the tables.</summary>
    private static void UpdateRecords(Player player)
    {
        // All returns an array, so removing items from the container doesn't disturb this loop.
        foreach (Partner partner in Partner.All(player).Where(partner => !partner.Item.Has("UniqueID")))
        {
            player.Container(VIEWPORT_PARTNER).Remove(partner.Item.Slot);
            // Without its old row, the partner gets a new locked one below and starts again with
            // no friendship.
            if (player.Record(PartnerRecord).Find(0, partner.Id) is >= 0 and var old)
                player.Record(PartnerRecord).RemoveAt(old);
        }
        Record states = player.Record(PartnerRecord);
        // The filter is evaluated lazily, just before each row is added, and walks the tables
        // rather than the record that grows here. The first goal is the friendship needed to join;
        // later goals come from the star table.
        foreach (PartnerMainTpl partner in player.World.Tables.Get<PartnerMainData>().GetPartnerMainTpls()
            .Where(partner => states.Find(0, partner.partnerID) < 0))
            states.Add(partner.partnerID, Locked, 0L, (long)partner.ActFriendShip, 0, 0);
    }

    private static void JoinAfterQuests(Player player)
    {
        // Goes through all quests that bring a partner, not just the one completed last, so a
        // partner missed earlier joins too. Those who have joined are skipped, and so aren't
        // summoned again.
        foreach (QuestRule quest in player.World.Rules.Get<QuestRules>().GetAll().Where(quest => quest.Partner.Length > 0))
        {
            if (player.Record(TaskCompleteRecordId).Find(0, quest.Id) < 0 || Partner.Find(player, quest.Partner) is not null)
                continue;
            GivePartner(player, quest.Partner);
            Companions.Summon(player, quest.Partner);
        }
    }

    /// <summary>The attributes that partners add, by their number and their friendship.</summary>
    private static IEnumerable<PropPackNew> FriendshipAttributes(Player player)
    {
        // Yields at most one pack for the number of partners and one for each partner. A missing
        // table entry just adds nothing.
        PartnerAddPackageData packs = player.World.Tables.Get<PartnerAddPackageData>();
        Partner[] partners = Partner.All(player);
        if (player.World.Tables.Get<PartnerRecruitData>().Find(partners.Length) is { } together
            && packs.Find(together.MasterPackage) is { } pack)
            yield return pack;
        Record states = player.Record(PartnerRecord);
        foreach (Partner partner in partners)
        {
            int next = 0;
            // The row counts from 0 again after each star, so the table's amount for the current
            // star is added. With 500 from the table and 120 in the row, the step is looked up at
            // 620.
            long reached = player.World.Tables.Get<PartnerStarData>().GetCurFriendShipByStar(partner.Id, partner.Star);
            if (states.Find(0, partner.Id) is >= 0 and var row)
                reached += states.Get<long>(row, FriendshipColumn);
            if (player.World.Tables.Get<PartnerFriendshipData>().GetInfoAt(partner.Id, reached, ref next) is { } step
                && packs.Find(step.MasterPackage) is { } granted)
                yield return granted;
        }
    }

    private static void Visit(Player player, Request request)
    {
        bool isByCard = request.Int() == CardVisit;
        string id = request.Text();
        // Comes before any payment, so an unknown partner or one with full friendship costs the
        // player nothing.
        if (player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } partner || IsFriendshipFull(player, id))
            return;
        // For a card visit the limit is tested first, and the purse is touched only if visits
        // remain. An ordinary visit costs copper and one of the partner's items, and has no limit
        // here.
        bool isPaid = isByCard
            ? player.Get(ObjPropDefine.CardVisitNum, 0) < player.World.Constant("PartnerVipVisitMaxTimes")
                && Purse.Change(player, Currency.Copper, -player.World.Constant("PartnerVisitVipConsume"))
            : Equipment.Price.Pay(player, Currency.Copper, player.World.Constant("PartnerVisitConsume"), $"{partner.activeItemID}:1")
                == Equipment.Payment.Done;
        if (!isPaid)
            return;
        if (isByCard)
            player.Set(ObjPropDefine.CardVisitNum, player.Get(ObjPropDefine.CardVisitNum, 0) + 1);
        AddFriendship(player, id, player.World.Constant("PartnerVisitFriendValue"));
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_PET_VISIT);
    }

    private static void Joust(Player player, Request request)
    {
        string id = request.Text();
        int times = player.Get(ObjPropDefine.JoustNum, 0);
        // With a limit of 3, the counts 0, 1 and 2 pass and 3 is refused. The player must also
        // reach the level that the joust table sets for this partner.
        if (times >= player.World.Constant("MaxPartnerFightTime") || IsFriendshipFull(player, id)
            || player.World.Tables.Get<PartnerJoustData>().Find(id) is not { } joust || joust.LevelLimit > player.Level)
            return;
        player.Set(ObjPropDefine.JoustNum, times + 1);
        AddFriendship(player, id, JoustFriendship);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.PET_JOUST_SUCCESS_REWARD, JoustFriendship, "", 0);
    }

    /// <summary>
    /// A partner without a row doesn't count as full. At 299 of 300 the answer is false, at 300 it
    /// is true.
    /// </summary>
    private static bool IsFriendshipFull(Player player, string id)
        => player.Record(PartnerRecord) is var states && states.Find(0, id) is >= 0 and var row
            && states.Get<long>(row, FriendshipColumn) >= states.Get<long>(row, NeededColumn);

    private static void AddFriendship(Player player, string id, int amount)
    {
        Record states = player.Record(PartnerRecord);
        int row = states.Find(0, id);
        // Friendship beyond the goal is lost. With 297 of 300 and an amount of 5, the result is
        // 300 and the notice shows a gain of 3.
        long needed = states.Get<long>(row, NeededColumn), reached = Math.Min(needed, states.Get<long>(row, FriendshipColumn) + amount);
        // Must come before the new value is stored, since the gain is worked out from the old one.
        Notices.ShowGain(player, "sys_add_friendship", reached - states.Get<long>(row, FriendshipColumn), id);
        states.Set(row, FriendshipColumn, reached);
        // Only a locked row changes its state. A partner who has joined keeps Joined at full
        // friendship and waits for AddStar.
        if (reached == needed && states.Get<int>(row, StateColumn) == Locked)
            states.Set(row, StateColumn, CanJoin);
        // FriendshipAttributes depends on the friendship just stored.
        Fights.Attributes.Recalculate(player);
    }

    private static void Recruit(Player player, Request request)
    {
        string id = request.Text();
        Record states = player.Record(PartnerRecord);
        // The purse comes last because it takes the copper; the earlier tests must all have passed
        // by then. Requiring CanJoin also refuses partners who have already joined.
        if (states.Find(0, id) is not (>= 0 and int row) || states.Get<int>(row, StateColumn) != CanJoin
            || player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } partner
            || player.Level < partner.ActLevel || !Purse.Change(player, Currency.Copper, -partner.ActCopper))
            return;
        GivePartner(player, id);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.ACTIVATE_PET_SUCCEED);
    }

    /// <summary>On the success message, clients show the effect of one more star than they know, so the star is set after it.</summary>
    private static void AddStar(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner || partner.Star >= partner.Row.maxStarLevel
            || !IsFriendshipFull(player, partner.Id))
            return;
        Record states = player.Record(PartnerRecord);
        // The goal is read for the new star: going from 2 to 3 stars sets the friendship to 0 and
        // takes the goal from the entry for star 3.
        int row = states.Find(0, partner.Id), star = partner.Star + 1;
        states.Set(row, FriendshipColumn, 0L);
        states.Set(row, NeededColumn, (long)FriendshipForStar(player, partner.Id, star));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.RISE_PET_STAR_SUCCEED);
        partner.Item.Set("StarLevel", star);
        // Score and bonds follow the new star, because the growth includes it and a bond's
        // condition may name any number stored on the item.
        partner.UpdateScore();
        Roster.UpdateBonds(player);
    }

    /// <summary>
    /// Gives 0 if the table has no entry for the star. The friendship then counts as full at 0, and
    /// visits and jousts are refused.
    /// </summary>
    private static int FriendshipForStar(Player player, string id, int star) =>
        player.World.Tables.Get<PartnerStarData>().GetStarInfoByIDAndStarLevel(id, star)?.UpgFriendShip ?? 0;
}
