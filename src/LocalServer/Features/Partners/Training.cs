using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>
/// Partners rise by levels and steps, learn to use their skills better, and awaken. Clients compare before and after when they hear that it
/// went well: a step comes after that, the level of a weapon before it.
/// </summary>
internal sealed class Training : IFeature
{
    private const string PointTime = "PetSkillPointTime";

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player =>
        {
            player.Set(ObjPropDefine.PetSkillPoint, Limits.PartnerSkillPoints);
            player.Set(PointTime, player.World.Seconds);
        });
        features.OnArriving(static player =>
        {
            player.Set(PointTime, player.World.Corrected(player.Get(PointTime, player.World.Seconds)));
            Regain(player);
        });
        On(CSPartnerMsg.PET_RISE_LEVEL, RiseLevel);
        On(CSPartnerMsg.PET_RISE_STEP, RiseStep);
        On(CSPartnerMsg.PET_RISE_SKILL, RiseSkill);
        On(CSPartnerMsg.PET_SKILL_BOX, ShowSkills);
        On(CSPartnerMsg.PET_GET_SKILL_POINT_TIMER, (player, _) =>
        {
            Regain(player);
            Tell(player, SCPartnerMsg.PET_SKILL_POINT_TIMER, player.World.Seconds - player.Get(PointTime, player.World.Seconds));
        });
        On(CSPartnerMsg.PET_AWAKEN, Awaken);
        On(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE, (player, request) => SharpenWeapon(player, request.Text(), 1));
        On(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_ONEKEY, (player, request) =>
        {
            string id = request.Text();
            request.Text();
            SharpenWeapon(player, id, Math.Clamp(request.Int(), 1, 5));
        });
        features.OnCount(player => Partner.All(player).Where(partner => partner.WeaponLevel > 0)
            .Select(partner => SkillAt(player, partner.Row.AwakenWeapon, partner.WeaponLevel)).OfType<PartnerSkillTpl>()
            .Select(weapon => player.World.Tables.Get<PartnerAddPackageData>().Find(weapon.MasterAddPck)).OfType<PropPackNew>());

        void On(CSPartnerMsg what, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, what, answer);
    }

    public static void Tell(Player player, SCPartnerMsg what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, [what, .. values]);

    private static PartnerSkillTpl? SkillAt(Player player, string skill, int level) =>
        player.World.Tables.Get<PartnerSkillData>().GetSkillUpInfoByIDAndLevel(skill, level);

    private static void RiseLevel(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner || !Refusals.HasLevel(player, partner.Level + 1)
            || player.World.Tables.Get<PartnerLevelData>().GetLevelInfoByIDAndLevel(partner.Id, partner.Level + 1) is not { } next
            || !Bag.TakeKind(player, next.consumeItem, next.consumeItemN))
            return;
        partner.Item.Set("Level", next.Level);
        partner.Rate();
        Quests.Deeds.Measure(player);
        Places.Tighten(player);
        Tell(player, SCPartnerMsg.RISE_PET_LEVEL_SUCCEED);
    }

    /// <summary>Each step also opens the partner to one more talent.</summary>
    private static void RiseStep(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner
            || player.World.Tables.Get<PartnerOrderData>().GetStepsInfoByIDAndStepsLevel(partner.Id, partner.Step + 1) is not { } next
            || partner.Level < next.needPetLevel || !Bag.TakeKind(player, next.consumeItem, next.consumeItemN))
            return;
        Tell(player, SCPartnerMsg.RISE_PET_STEP_SUCCEED, next.StepLevel, Talents.Open(partner));
        partner.Item.Set("StepLevel", next.StepLevel);
        partner.Rate();
        Places.Tighten(player);
    }

    private static void RiseSkill(Player player, Request request)
    {
        (string id, string skill) = (request.Text(), request.Text());
        Regain(player);
        int points = player.Get(ObjPropDefine.PetSkillPoint, 0);
        if (Partner.Find(player, id) is not { } partner || partner.SkillItem(skill) is not { } known || !partner.OwnSkills.Contains(skill)
            || skill == partner.Row.AwakenWeapon
            || SkillAt(player, skill, known.Get("Level", 1) + 1) is not { } next || partner.Step < next.needStepLevel || points < 1
            || !Purse.Pay(player, (Currency)next.consumeType, next.consumeMN))
            return;
        if (points == Limits.PartnerSkillPoints)
            player.Set(PointTime, player.World.Seconds);
        known.Set("Level", next.skillLevel);
        player.Set(ObjPropDefine.PetSkillPoint, points - 1);
        partner.Rate();
        Tell(player, SCPartnerMsg.PET_RISE_SKILL_SUCCEED);
    }

    /// <summary>Clients wait for skills to come as if they were new.</summary>
    private static void ShowSkills(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { } partner)
            return;
        Container skills = player.Container(VIEWPORT_PARTNER_SKILL);
        foreach (Item skill in partner.OwnSkills.Select(partner.SkillItem).OfType<Item>())
            skills.Put(skill.Slot, (ObjPropDefine.PropConfig, skill.Get(ObjPropDefine.PropConfig, "")), ("Level", skill.Get("Level", 1)));
        Talents.Recall(player, partner.Id);
    }

    private static void Awaken(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { WeaponLevel: 0 } partner
            || Price.Pay(player, Currency.Copper, 0, partner.Row.AwakenItems) != Payment.Done)
            return;
        partner.Learn(partner.Row.AwakenWeapon);
        partner.Learn(partner.Row.AwakenSkill);
        Tell(player, SCPartnerMsg.PET_AWAKEN_SUCCESS);
        partner.Rate();
    }

    private static void SharpenWeapon(Player player, string id, int times)
    {
        if (Partner.Find(player, id) is not { WeaponLevel: > 0 } partner)
            return;
        Item weapon = partner.SkillItem(partner.Row.AwakenWeapon)!;
        int before = partner.WeaponLevel;
        for (; times > 0 && SkillAt(player, partner.Row.AwakenWeapon, partner.WeaponLevel + 1) is { } next
            && partner.Step >= next.needStepLevel; times--)
        {
            if (Price.Pay(player, Currency.Copper, 0, next.UpgradeItems) != Payment.Done)
                break;
            weapon.Set("Level", next.skillLevel);
        }
        if (partner.WeaponLevel == before)
            return;
        Tell(player, SCPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_SUCCESS);
        partner.Rate();
    }

    /// <summary>Gives the skill points that have come back with time.</summary>
    private static void Regain(Player player)
    {
        int pause = (player.World.Tables.Get<PartnerSkillPointData>()
            .GetSkillPointInfoByVipLevel(player.Get(ObjPropDefine.PropVipLevel, 0))?.timeInterval ?? 0) / 1000;
        int points = player.Get(ObjPropDefine.PetSkillPoint, 0);
        long now = player.World.Seconds, begun = player.Get(PointTime, now);
        long gained = pause == 0 || points >= Limits.PartnerSkillPoints ? 0 : (now - begun) / pause;
        if (gained > 0)
        {
            player.Set(PointTime, begun + (gained * pause));
            player.Set(ObjPropDefine.PetSkillPoint, (int)Math.Min(Limits.PartnerSkillPoints, points + gained));
        }
        if (points + gained < Limits.PartnerSkillPoints && pause > 0 && player.Scene is not null && !player.State<Waiting>().IsOn)
        {
            player.State<Waiting>().IsOn = true;
            player.World.At(DateTimeOffset.FromUnixTimeSeconds(player.Get(PointTime, now) + pause), () =>
            {
                player.State<Waiting>().IsOn = false;
                Regain(player);
            });
        }
    }

    /// <summary>The next point is being waited for.</summary>
    private sealed class Waiting
    {
        public bool IsOn { get; set; }
    }
}
