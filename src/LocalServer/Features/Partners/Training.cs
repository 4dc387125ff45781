/*
 * Handles the requests by which a player trains a partner, and keeps the player's skill points
 * growing with time. The handlers that charge something test their conditions first and take the
 * payment last, so a refused request costs nothing; then they write the new level, step or skill
 * and refresh the score. Skill points are not counted by a steady clock: RegainPoints works them
 * out from a stored start time, on entering, on a timer request, before a skill is raised, and
 * from a scheduled call that it sets up for itself.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// Partners gain levels and steps, improve their skills, and awaken. Clients expect the success message before the new step is set, but
/// after the new level of a weapon.
/// </summary>
internal sealed class Training : IFeature
{
    /// <summary>
    /// Unix time in seconds from which the next skill point is counted. It moves on by whole
    /// intervals only, so a part of an interval already waited is kept.
    /// </summary>
    private const string PointTimeProperty = "PetSkillPointTime";

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player =>
        {
            player.Set(ObjPropDefine.PetSkillPoint, Limits.PartnerSkillPoints);
            player.Set(PointTimeProperty, player.World.UnixTime);
        });
        features.OnEntering(static player =>
        {
            // A player without a stored time starts from now, so no points are gained for an
            // unknown past. This must come before RegainPoints, which counts from the stored time.
            player.Set(PointTimeProperty, player.World.ClampTime(player.Get(PointTimeProperty, player.World.UnixTime)));
            RegainPoints(player);
        });
        On(CSPartnerMsg.PET_RISE_LEVEL, RiseLevel);
        On(CSPartnerMsg.PET_RISE_STEP, RiseStep);
        On(CSPartnerMsg.PET_RISE_SKILL, RiseSkill);
        On(CSPartnerMsg.PET_SKILL_BOX, ShowSkills);
        On(CSPartnerMsg.PET_GET_SKILL_POINT_TIMER, (player, _) =>
        {
            RegainPoints(player);
            Send(player, SCPartnerMsg.PET_SKILL_POINT_TIMER, player.World.UnixTime - player.Get(PointTimeProperty, player.World.UnixTime));
        });
        On(CSPartnerMsg.PET_AWAKEN, Awaken);
        On(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE, (player, request) => UpgradeWeapon(player, request.Text(), 1));
        On(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_ONEKEY, (player, request) =>
        {
            string id = request.Text();
            // The second text is not used, but it must be read so that the next read yields the
            // number of upgrades.
            request.Text();
            // Holds the count to 1 to 5, so a request for 0 still tries one upgrade and a request
            // for 50 tries five.
            UpgradeWeapon(player, id, Math.Clamp(request.Int(), 1, 5));
        });
        // Awakened weapons give attributes to the player, not only to the partner. A weapon
        // without a row for its level or without an attribute package is skipped.
        features.AddAttributes(player => Partner.All(player).Where(partner => partner.WeaponLevel > 0)
            .Select(partner => SkillAt(player, partner.Row.AwakenWeapon, partner.WeaponLevel)).OfType<PartnerSkillTpl>()
            .Select(weapon => player.World.Tables.Get<PartnerAddPackageData>().Find(weapon.MasterAddPck)).OfType<PropPackNew>());

        void On(CSPartnerMsg message, Action<Player, Request> handler) => features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, message, handler);
    }

    public static void Send(Player player, SCPartnerMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, [message, .. values]);

    /// <summary>
    /// Returns null if the table has no row for that level. Callers look up the current level plus
    /// one, so null also ends the growth of a skill at its last level.
    /// </summary>
    private static PartnerSkillTpl? SkillAt(Player player, string skill, int level) =>
        player.World.Tables.Get<PartnerSkillData>().GetSkillUpInfoByIDAndLevel(skill, level);

    private static void RiseLevel(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner || !Refusals.HasLevel(player, partner.Level + 1)
            || player.World.Tables.Get<PartnerLevelData>().GetLevelInfoByIDAndLevel(partner.Id, partner.Level + 1) is not { } next
            || !Bag.TakeItems(player, next.consumeItem, next.consumeItemN))
            return;
        partner.Item.Set("Level", next.Level);
        partner.UpdateScore();
        Quests.Deeds.UpdateCounters(player);
        Roster.UpdateBonds(player);
        Send(player, SCPartnerMsg.RISE_PET_LEVEL_SUCCEED);
    }

    /// <summary>A step also opens a slot for one more talent, if there is any left.</summary>
    private static void RiseStep(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner
            || player.World.Tables.Get<PartnerOrderData>().GetStepsInfoByIDAndStepsLevel(partner.Id, partner.Step + 1) is not { } next
            || partner.Level < next.needPetLevel || !Bag.TakeItems(player, next.consumeItem, next.consumeItemN))
            return;
        // OpenSlot runs while the arguments are built, so the talent is already in its slot when
        // this message goes out. The text is empty if no slot or talent was left, and the step
        // still succeeds.
        Send(player, SCPartnerMsg.RISE_PET_STEP_SUCCEED, next.StepLevel, Talents.OpenSlot(partner));
        partner.Item.Set("StepLevel", next.StepLevel);
        partner.UpdateScore();
        Roster.UpdateBonds(player);
    }

    private static void RiseSkill(Player player, Request request)
    {
        (string id, string skill) = (request.Text(), request.Text());
        // Points earned since the last count must be added before the balance is read below,
        // because that balance is checked and then written back less one.
        RegainPoints(player);
        int points = player.Get(ObjPropDefine.PetSkillPoint, 0);
        // The awakened weapon is refused here even though it is a skill, since UpgradeWeapon
        // raises it for items instead of points. The purse comes last in the chain, after the
        // point check.
        if (Partner.Find(player, id) is not { } partner || partner.SkillItem(skill) is not { } known || !partner.OwnSkills.Contains(skill)
            || skill == partner.Row.AwakenWeapon
            || SkillAt(player, skill, known.Get("Level", 1) + 1) is not { } next || partner.Step < next.needStepLevel || points < 1
            || !Purse.Pay(player, (Currency)next.consumeType, next.consumeMN))
            return;
        // With full points the start time stands still and may be long past. Counting restarts
        // now, or the point spent here would be regained at once from the old time.
        if (points == Limits.PartnerSkillPoints)
            player.Set(PointTimeProperty, player.World.UnixTime);
        known.Set("Level", next.skillLevel);
        player.Set(ObjPropDefine.PetSkillPoint, points - 1);
        partner.UpdateScore();
        Send(player, SCPartnerMsg.PET_RISE_SKILL_SUCCEED);
    }

    /// <summary>Clients wait for the skills to be added, so they are added again.</summary>
    private static void ShowSkills(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner)
            return;
        Container skills = player.Container(VIEWPORT_PARTNER_SKILL);
        foreach (Item skill in partner.OwnSkills.Select(partner.SkillItem).OfType<Item>())
            skills.Put(skill.Slot, (ObjPropDefine.PropConfig, skill.Get(ObjPropDefine.PropConfig, "")), ("Level", skill.Get("Level", 1)));
        Talents.ShowFirst(player, partner.Id);
    }

    private static void Awaken(Player player, Request request)
    {
        // Weapon level 0 means not yet awakened, so a second request stops before any payment. The
        // price is in items only, with a copper amount of 0.
        if (Partner.Find(player, request.Text()) is not { WeaponLevel: 0 } partner
            || Price.Pay(player, Currency.Copper, 0, partner.Row.AwakenItems) != Payment.Done)
            return;
        partner.Learn(partner.Row.AwakenWeapon);
        partner.Learn(partner.Row.AwakenSkill);
        Send(player, SCPartnerMsg.PET_AWAKEN_SUCCESS);
        partner.UpdateScore();
    }

    private static void UpgradeWeapon(Player player, string id, int times)
    {
        if (Partner.Find(player, id) is not { WeaponLevel: > 0 } partner)
            return;
        Item weapon = partner.SkillItem(partner.Row.AwakenWeapon)!;
        int before = partner.WeaponLevel;
        // Levels are paid for one at a time, and WeaponLevel is read anew on each pass, so it must
        // follow the level set on the weapon item. From level 4 with five tries and items for two
        // upgrades, the weapon ends at 6 and those two stay paid.
        for (; times > 0 && SkillAt(player, partner.Row.AwakenWeapon, partner.WeaponLevel + 1) is { } next
            && partner.Step >= next.needStepLevel; times--)
        {
            if (Price.Pay(player, Currency.Copper, 0, next.UpgradeItems) != Payment.Done)
                break;
            weapon.Set("Level", next.skillLevel);
        }
        // One success message covers all levels gained; none is sent if not even the first could
        // be had.
        if (partner.WeaponLevel == before)
            return;
        Send(player, SCPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_SUCCESS);
        partner.UpdateScore();
    }

    /// <summary>Adds the skill points that the player has regained.</summary>
    private static void RegainPoints(Player player)
    {
        // The table holds milliseconds, while the stored times are in seconds. Without a row for
        // the VIP level the interval is 0, which turns regaining off and also avoids a division by
        // zero below.
        int interval = (player.World.Tables.Get<PartnerSkillPointData>()
            .GetSkillPointInfoByVipLevel(player.Get(ObjPropDefine.PropVipLevel, 0))?.timeInterval ?? 0) / 1000;
        int points = player.Get(ObjPropDefine.PetSkillPoint, 0);
        long now = player.World.UnixTime, start = player.Get(PointTimeProperty, now);
        // With an interval of 600, a start of 1000 and a time of 2500, 2 points are gained and the
        // start becomes 2200, so the 300 seconds left over still count. Full points gain nothing.
        long gained = interval == 0 || points >= Limits.PartnerSkillPoints ? 0 : (now - start) / interval;
        if (gained > 0)
        {
            player.Set(PointTimeProperty, start + (gained * interval));
            player.Set(ObjPropDefine.PetSkillPoint, (int)Math.Min(Limits.PartnerSkillPoints, points + gained));
        }
        // Schedules the next count only while points are missing and the player is in a scene. The
        // flag keeps the several callers of this method from starting timers side by side.
        if (points + gained < Limits.PartnerSkillPoints && interval > 0 && player.Scene is not null
            && !player.State<PointTimer>().IsRunning)
        {
            player.State<PointTimer>().IsRunning = true;
            // The start time is read again because it may just have moved, which makes the call
            // due exactly when the next point is.
            player.World.At(DateTimeOffset.FromUnixTimeSeconds(player.Get(PointTimeProperty, now) + interval), () =>
            {
                // Must be cleared before the call below, which would otherwise see a running timer
                // and not schedule the next one.
                player.State<PointTimer>().IsRunning = false;
                RegainPoints(player);
            });
        }
    }

    private sealed class PointTimer
    {
        public bool IsRunning { get; set; }
    }
}
