using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Quests;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// Partners are won with visits: each makes the friendship grow, until he can be asked along. Some also join after a quest. How they grow
/// then is in <see cref="Training"/>, their talents in <see cref="Talents"/>, their places in <see cref="Places"/>, and how they fight in
/// <see cref="Companions"/>.
/// </summary>
public sealed class Partners : IFeature
{
    private const int Locked = 0, CanJoin = 1, Won = 2;
    private const int State = 1, Friendship = 2, Needed = 3;
    private const int ByCard = 2;
    private const int JoustFriendship = 5;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnArriving(Renew);
        features.OnNewDay(ForgetVisits);
        features.OnChange(TaskCompleteRecordId, JoinAfterQuests);
        features.OnCount(Friends);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_VISIT, Visit);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_JOUST, Joust);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_ACTIVATE, Recruit);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_RISE_STAR, AddStar);
    }

    /// <summary>Lets a partner join.</summary>
    public static void Win(Player player, string id)
    {
        if (player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } row || Partner.Find(player, id) is not null)
            return;
        Container partners = player.Container(VIEWPORT_PARTNER);
        Item item = partners.Put(partners.FreeSlot(),
            (ObjPropDefine.PropConfig, id), ("UniqueID", Guid.NewGuid().ToString("N")), ("Level", 1), ("StarLevel", 1),
            ("StepLevel", 0), ("Work", 0), ("WorkCD", 0L), ("PetScore", 0));
        var partner = new Partner(player, item);
        Talents.Give(partner);
        partner.Learn(row.skillArray[0]);

        Record states = player.Record(PartnerRecord);
        int state = states.Find(0, id);
        states.Set(state, State, Won);
        states.Set(state, Friendship, 0L);
        states.Set(state, Needed, (long)NextStar(player, id, 1));
        partner.Rate();
        Places.Join(player, id);
    }

    /// <summary>Whether every partner has come along, and can't be a closer friend.</summary>
    public static bool AreFriends(Player player) => player.World.Tables.Get<PartnerMainData>().GetPartnerMainTpls()
        .All(row => Partner.Find(player, row.partnerID) is { } partner && partner.Star >= row.maxStarLevel
            && IsComplete(player, row.partnerID));

    private static void Begin(Player player)
    {
        player.Container(VIEWPORT_PARTNER_SKILL, Partner.Capacity);
        player.Container(VIEWPORT_PARTNER, Partner.Capacity);
        ForgetVisits(player);
        Renew(player);
    }

    private static void ForgetVisits(Player player)
    {
        player.Set(ObjPropDefine.JoustNum, 0);
        player.Set(ObjPropDefine.CardVisitNum, 0);
    }

    /// <summary>The tables may have changed since the role was played.</summary>
    private static void Renew(Player player)
    {
        foreach (Partner partner in Partner.All(player).Where(partner => !partner.Item.Has("UniqueID")))
        {
            player.Container(VIEWPORT_PARTNER).Remove(partner.Item.Slot);
            if (player.Record(PartnerRecord).Find(0, partner.Id) is >= 0 and var old)
                player.Record(PartnerRecord).RemoveAt(old);
        }
        Record states = player.Record(PartnerRecord);
        foreach (PartnerMainTpl partner in player.World.Tables.Get<PartnerMainData>().GetPartnerMainTpls()
            .Where(partner => states.Find(0, partner.partnerID) < 0))
            states.Add(partner.partnerID, Locked, 0L, (long)partner.ActFriendShip, 0, 0);
    }

    private static void JoinAfterQuests(Player player)
    {
        foreach (QuestRule quest in player.World.Rules.Get<QuestRules>().GetAll().Where(quest => quest.Partner.Length > 0))
        {
            if (player.Record(TaskCompleteRecordId).Find(0, quest.Id) < 0 || Partner.Find(player, quest.Partner) is not null)
                continue;
            Win(player, quest.Partner);
            Companions.Send(player, quest.Partner);
        }
    }

    /// <summary>The more friends, and the closer, the more they add.</summary>
    private static IEnumerable<PropPackNew> Friends(Player player)
    {
        PartnerAddPackageData packs = player.World.Tables.Get<PartnerAddPackageData>();
        Partner[] won = Partner.All(player);
        if (player.World.Tables.Get<PartnerRecruitData>().Find(won.Length) is { } together
            && packs.Find(together.MasterPackage) is { } pack)
            yield return pack;
        Record states = player.Record(PartnerRecord);
        foreach (Partner partner in won)
        {
            int next = 0;
            long reached = player.World.Tables.Get<PartnerStarData>().GetCurFriendShipByStar(partner.Id, partner.Star);
            if (states.Find(0, partner.Id) is >= 0 and var row)
                reached += states.Get<long>(row, Friendship);
            if (player.World.Tables.Get<PartnerFriendshipData>().GetInfoAt(partner.Id, reached, ref next) is { } step
                && packs.Find(step.MasterPackage) is { } granted)
                yield return granted;
        }
    }

    private static void Visit(Player player, Request request)
    {
        bool isByCard = request.Int() == ByCard;
        string id = request.Text();
        if (player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } partner || IsComplete(player, id))
            return;
        bool isPaid = isByCard
            ? player.Get(ObjPropDefine.CardVisitNum, 0) < player.World.Constant("PartnerVipVisitMaxTimes")
                && Purse.Change(player, Currency.Copper, -player.World.Constant("PartnerVisitVipConsume"))
            : Equipment.Price.Pay(player, Currency.Copper, player.World.Constant("PartnerVisitConsume"), $"{partner.activeItemID}:1")
                == Equipment.Payment.Done;
        if (!isPaid)
            return;
        if (isByCard)
            player.Set(ObjPropDefine.CardVisitNum, player.Get(ObjPropDefine.CardVisitNum, 0) + 1);
        Befriend(player, id, player.World.Constant("PartnerVisitFriendValue"));
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_PET_VISIT);
    }

    private static void Joust(Player player, Request request)
    {
        string id = request.Text();
        int times = player.Get(ObjPropDefine.JoustNum, 0);
        if (times >= player.World.Constant("MaxPartnerFightTime") || IsComplete(player, id)
            || player.World.Tables.Get<PartnerJoustData>().Find(id) is not { } joust || joust.LevelLimit > player.Level)
            return;
        player.Set(ObjPropDefine.JoustNum, times + 1);
        Befriend(player, id, JoustFriendship);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.PET_JOUST_SUCCESS_REWARD, JoustFriendship, "", 0);
    }

    private static bool IsComplete(Player player, string id)
        => player.Record(PartnerRecord) is var states && states.Find(0, id) is >= 0 and var row
            && states.Get<long>(row, Friendship) >= states.Get<long>(row, Needed);

    private static void Befriend(Player player, string id, int amount)
    {
        Record states = player.Record(PartnerRecord);
        int row = states.Find(0, id);
        long needed = states.Get<long>(row, Needed), reached = Math.Min(needed, states.Get<long>(row, Friendship) + amount);
        Notices.TellGain(player, "sys_add_friendship", reached - states.Get<long>(row, Friendship), id);
        states.Set(row, Friendship, reached);
        if (reached == needed && states.Get<int>(row, State) == Locked)
            states.Set(row, State, CanJoin);
        Fights.Attributes.Count(player);
    }

    private static void Recruit(Player player, Request request)
    {
        string id = request.Text();
        Record states = player.Record(PartnerRecord);
        if (states.Find(0, id) is not (>= 0 and int row) || states.Get<int>(row, State) != CanJoin
            || player.World.Tables.Get<PartnerMainData>().GetTpl(id) is not { } partner
            || player.Level < partner.ActLevel || !Purse.Change(player, Currency.Copper, -partner.ActCopper))
            return;
        Win(player, id);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.ACTIVATE_PET_SUCCEED);
    }

    /// <summary>Clients compare before and after when they hear that it went well, so the star itself comes last.</summary>
    private static void AddStar(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner || partner.Star >= partner.Row.maxStarLevel
            || !IsComplete(player, partner.Id))
            return;
        Record states = player.Record(PartnerRecord);
        int row = states.Find(0, partner.Id), star = partner.Star + 1;
        states.Set(row, Friendship, 0L);
        states.Set(row, Needed, (long)NextStar(player, partner.Id, star));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, SCPartnerMsg.RISE_PET_STAR_SUCCEED);
        partner.Item.Set("StarLevel", star);
        partner.Rate();
        Places.Tighten(player);
    }

    private static int NextStar(Player player, string id, int star) =>
        player.World.Tables.Get<PartnerStarData>().GetStarInfoByIDAndStarLevel(id, star)?.UpgFriendShip ?? 0;
}
