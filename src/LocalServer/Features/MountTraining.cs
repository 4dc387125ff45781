/*
 * Turns feed items into stars and steps for the mount in use, and copper and items into levels of
 * its skills. Feed pays with an item, counts it against the day's limit and hands the new total to
 * AddFeeding, which spends it star by star. Star and step are kept on the mount item, the leftover
 * feeding on the player and the skills in a record of the player. GetAttributes works out the
 * bonuses from that state, so changes to step, star or skills are followed by
 * Attributes.Recalculate.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The training of mounts. Feeding raises their stars and steps. Their skills add attributes, even while the player doesn't ride.
/// </summary>
internal sealed class MountTraining : IFeature
{
    /// <summary>
    /// One row for each feed quality: the quality in column 0 and the number of feedings in column
    /// 1. It is cleared on a new day, which starts the limits in CanFeed again from zero.
    /// </summary>
    private const string FeedRecord = DataViewRecordNameDefine.RideFeedRecordData;
    /// <summary>
    /// Column 0 holds the skill's id, column 1 its level and column 2 its type.
    /// </summary>
    private const string SkillRecord = DataViewRecordNameDefine.PassivitySkillRecordName;
    private const int MountSkillType = 2;

    public void Register(FeatureTable features)
    {
        features.AddAttributes(GetAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_SINGLE_FEED, Feed);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_RIDE_SKILL_UNLOCK, UnlockSkill);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_SKILL_UPGRADE, UpgradeSkill);
        features.OnNewDay(static player => player.Record(FeedRecord).Clear());
    }

    /// <summary>How much feeding a mount needs for its next star.</summary>
    public static int FeedingForStar(Player player, int step) => TemplateUtilTools.IntParse(StepOf(player, step)?.UpgradeFeeding ?? "");

    /// <summary>Whether the mount has reached the last step.</summary>
    public static bool IsAtMaximum(Player player) =>
        Mounts.Of(player) is { } mount && FeedingForStar(player, mount.Get(ObjPropDefine.PropRideStep, 0)) <= 0;

    private static MountStepConfigTpl? StepOf(Player player, int step) => player.World.Tables.Get<MountStepConfigData>().Find(step);

    /// <summary>The attributes from the mount's step and stars, and from its skills.</summary>
    private static IEnumerable<PropPackNew> GetAttributes(Player player)
    {
        // The pack's id is the mount's base id plus 1000 for each step plus the stars. With base
        // 20000, step 3 and star 4 it is 23004. Stars must stay below 1000, or they would run into
        // the ids of the next step.
        TableSource tables = player.World.Tables;
        if (Mounts.Of(player) is { } mount && tables.Get<MountClientData>().Find(Bag.IdOf(mount)) is { } kind
            && tables.Get<MountAttributePackData>().Find(
                TemplateUtilTools.IntParse(kind.baseAddPackge) + (mount.Get(ObjPropDefine.PropRideStep, 0) * 1000)
                    + mount.Get(ObjPropDefine.PropRideStar, 0)) is { } pack)
            yield return pack;

        Record learned = player.Record(SkillRecord);
        for (int row = 0; row < learned.Count; row++)
        {
            // Rows of another type are skipped here, as are levels without an entry in the table.
            if (learned.Get<int>(row, 2) == MountSkillType
                && tables.Get<PassiveSkillLvUpData>()
                    .GetPassivitySkillGradeInfo(learned.Get<int>(row, 0), learned.Get<int>(row, 1)) is { } level)
                yield return level.ToPack();
        }
    }

    private static void Feed(Player player, Request request)
    {
        int quality = request.Int();
        // The note doesn't end the method; the same test in the condition below does. Without a
        // mount IsAtMaximum is false, so that case ends without this note.
        if (IsAtMaximum(player))
            Refusals.Note(player, "MountPanel_GetMaxStep");
        // TakeItems stands last because it has a cost: the item is only taken once the mount, the
        // feed, the next star and the daily limit have been checked.
        if (Mounts.Of(player) is not { } mount || FeedOf(player, quality) is not { } feed
            || FeedingForStar(player, mount.Get(ObjPropDefine.PropRideStep, 0)) <= 0
            || !CanFeed(player, quality) || !Bag.TakeItems(player, feed.itemId, 1))
            return;
        CountFeeding(player, quality);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE);
        // The leftover from earlier feedings is added first. With 30 left, a feed worth 10 and a
        // drawn factor of 3, AddFeeding gets 60.
        AddFeeding(player, mount, player.Get(ObjPropDefine.PropCurFeeding, 0) + (feed.feed * DrawFactor(feed)));
    }

    /// <summary>
    /// The client sends a quality, not an item, so the feed is the first one whose item has that
    /// colour level. Null if there is none.
    /// </summary>
    private static MountFeedingConfig? FeedOf(Player player, int quality) => player.World.Tables.Get<MountFeedingConfigData>().GetAll()
        .FirstOrDefault(feed => player.World.Tables.Get<ItemClientData>().Find(feed.itemId)?.iColorLevel == quality);

    /// <summary>Whether the player may use this feed. Most kinds are limited each day.</summary>
    private static bool CanFeed(Player player, int quality)
    {
        VipRightData rights = player.World.Tables.Get<VipRightData>();
        string limit = $"vip_mount_feed_num{quality}";
        // A quality without a row in the rights table has no limit. Otherwise the count must be
        // below the limit for the player's VIP level: with a limit of 10, the tenth feeding passes
        // and the eleventh is refused.
        bool canFeed = rights.Find(limit) is null
            || player.Record(FeedRecord).ValueOf(quality, 1, 0) < rights.GetVipMaxTimes(limit, player.Get(ObjPropDefine.PropVipLevel, 0));
        if (!canFeed)
            Refusals.Note(player, "MountPanel_FedToday");
        return canFeed;
    }

    /// <summary>
    /// Unlimited qualities are counted too.
    /// </summary>
    private static void CountFeeding(Player player, int quality) =>
        player.Record(FeedRecord).Put(quality, player.Record(FeedRecord).ValueOf(quality, 1, 0) + 1);

    /// <summary>Draws the factor by which a feeding counts, with the weights of the table.</summary>
    private static int DrawFactor(MountFeedingConfig feed)
    {
        // Next gives a number from 0 to sumWeight - 1, and the loop finds the weight whose share
        // it falls in. With weights "70,20,10" and sum 100, a draw of 75 leaves 5 after the first
        // weight and -15 after the second, so the factor is 2. sumWeight must equal the sum of the
        // list, or a high draw would run past the last weight.
        int drawn = Random.Shared.Next(feed.sumWeight), factor = 1;
        foreach (string weight in feed.rateWeight.Split(','))
        {
            drawn -= int.Parse(weight, CultureInfo.InvariantCulture);
            if (drawn < 0)
                break;
            factor++;
        }
        return factor;
    }

    private static void AddFeeding(Player player, Item mount, int feeding)
    {
        int step = mount.Get(ObjPropDefine.PropRideStep, 0),
            star = mount.Get(ObjPropDefine.PropRideStar, 0), oldStep = step, oldStar = star;
        // The need is read again for the current step on every pass, but the amount subtracted is
        // the one read before the body, so a star that completes a step is paid at the old step's
        // price. With 9 of 10 stars, 250 feeding and a need of 100, the mount reaches the next
        // step with 0 stars and 150 left. If that step needs 200, the loop ends there.
        for (; FeedingForStar(player, step) is > 0 and var needed && feeding >= needed; feeding -= needed)
        {
            star++;
            if (star >= StepOf(player, step)!.NeedStar)
                (step, star) = (step + 1, 0);
        }

        // This is the need of the step reached, which may differ from the one the feeding began
        // with. Zero or less means that no star can follow.
        int next = FeedingForStar(player, step);
        if ((step, star) != (oldStep, oldStar))
        {
            mount.Set(ObjPropDefine.PropRideStep, step);
            mount.Set(ObjPropDefine.PropRideStar, star);
            mount.Set(ObjPropDefine.PropUpgradeFeeding, next);
            Attributes.Recalculate(player);
            Mounts.Answer(player,
                step > oldStep ? S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_STEP : S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_LEVEL, hasSucceeded: true);
            // GiveSkins reads the step from the mount, so it must come after the new step is
            // stored.
            Mounts.GiveSkins(player);
            // The count is 0 when only stars were gained.
            Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_RIDE_STEP_LV_UP, step - oldStep);
        }
        // Feeding left over at the last step is dropped, since nothing could use it.
        player.Set(ObjPropDefine.PropCurFeeding, next > 0 ? feeding : 0);
    }

    /// <summary>
    /// Looks at the skills listed for the kind of mount in use, not at what the player has learned.
    /// False without a mount, which is why callers may use Mounts.Of(player)! after it.
    /// </summary>
    private static bool HasSkill(Player player, string skill) =>
        Mounts.Of(player) is { } mount
        && player.World.Tables.Get<MountClientData>().Find(Bag.IdOf(mount))?.skills.Exists(row => row.SkillId == skill) == true;

    /// <summary>
    /// Negative if the skill isn't learned.
    /// </summary>
    private static int RowOf(Player player, string skill) => player.Record(SkillRecord).Find(0, TemplateUtilTools.IntParse(skill));

    private static void UnlockSkill(Player player, Request request)
    {
        string skill = request.Text();
        // Pay comes last, so that a skill that is already learned, or locked behind a higher step,
        // costs nothing.
        if (!HasSkill(player, skill) || RowOf(player, skill) >= 0
            || player.World.Tables.Get<MountSkillUnlockData>().GetMountSkillUnlockConfig(skill) is not { } price
            || Mounts.Of(player)!.Get(ObjPropDefine.PropRideStep, 0) < price.unlockStep
            || Price.Pay(player, Currency.Copper, 0, price.unlockItems) != Payment.Done)
            return;
        player.Record(SkillRecord).Add(TemplateUtilTools.IntParse(skill), 1, MountSkillType);
        Attributes.Recalculate(player);
    }

    /// <summary>Upgrades a skill. Its level can't exceed the mount's step.</summary>
    private static void UpgradeSkill(Player player, Request request)
    {
        string skill = request.Text();
        int row = RowOf(player, skill);
        if (!HasSkill(player, skill) || row < 0)
            return;
        int level = player.Record(SkillRecord).Get<int>(row, 1);
        // The price is looked up by the skill's id with the current level appended as text: skill
        // "3001" at level 4 uses the key "30014". A missing row refuses the upgrade, so the table
        // also limits the level.
        if (level >= Mounts.Of(player)!.Get(ObjPropDefine.PropRideStep, 0)
            || player.World.Tables.Get<MountSkillConfigData>().GetMountSkillConfig(skill + level) is not { } price
            || Price.Pay(player, Currency.Copper, price.needGoldCoin, price.upgradeItem) != Payment.Done)
            return;
        player.Record(SkillRecord).Set(row, 1, level + 1);
        Attributes.Recalculate(player);
    }
}
