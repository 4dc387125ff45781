/*
 * Manages the souls in equipment slots, whose state is a soul id and points in each slot.
 * InsertSoul puts a first soul into an empty slot, FeedSoul raises it to the last level of its
 * class, and AdvanceSoul then swaps it for the next class. LearnSkill records a skill on the
 * player, which TryAwaken requires. Awake souls are bits in PSAddEffect, and their attributes are
 * counted only by Attributes.Recalculate, so each change of the bits must be followed by that
 * call.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>
/// Souls in equipment slots. They gain levels from other souls, advance into the next class, and can learn to awaken when the player
/// attacks.
/// </summary>
internal sealed class Souls : IFeature
{
    /// <summary>A common soul can be fed to the souls of all slots.</summary>
    private const int CommonSoulType = 1;
    private const int WeaponSlot = 1;
    private const int ClothesSlot = 6;
    private const int SoulSkillType = 1;
    private const string AwakeBuff = "buff_soul";

    /// <summary>A soul that can awaken does so on one in this many hits, on average.</summary>
    private const int AwakenOdds = 30;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_INLAY,
            (player, request) => InsertSoul(player, Bag.ItemAt(player, request.Int()), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_UP,
            (player, request) => FeedSoul(player, request.Int(), request.Text(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_ADVANCE,
            (player, request) => AdvanceSoul(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_LEARN_SKILL,
            (player, request) => LearnSkill(player, request.Int()));
        // The methods below that change a soul don't update the appearance themselves; it follows
        // from the change of this record.
        features.OnChanged(EquStrengthenRecordId, UpdateAppearance);
        features.AddAttributes(player => EquipSlot.All(player).Select(PackOf).OfType<PropPackNew>());
        // The same packs as in the line above, a second time but only for awake souls. This is
        // what doubles their attributes.
        features.AddAttributes(player => EquipSlot.All(player).Where(IsAwake).Select(PackOf).OfType<PropPackNew>(), isTemporary: true);

        // Souls may have been awake when the player left, or when a copy of the role was made.
        features.OnEntering(static player =>
        {
            player.Set(ObjPropDefine.PSAddEffect, 0);
            Attributes.Recalculate(player);
        });
    }

    /// <summary>Sometimes awakens a soul: its attributes count twice for a while, and some attacks show it.</summary>
    public static void TryAwaken(Player player)
    {
        // One roll decides both whether and where: it gives 0 to 29, and only the number of an
        // existing slot goes on. So each slot has a chance of one in 30 by itself.
        if (EquipSlot.Find(player, Random.Shared.Next(AwakenOdds)) is not { } slot || IsAwake(slot) || !HasSkill(slot))
            return;
        SetAwake(slot, isAwake: true);
        Buffs.Give(player, AwakeBuff, player);
        // The soul sleeps again after as many seconds as the buff's rule gives, so AwakeBuff must
        // have a rule.
        player.World.After(
            TimeSpan.FromSeconds(player.World.Rules.Get<BuffRules>().Find(AwakeBuff)!.Seconds), () => SetAwake(slot, isAwake: false));
    }

    /// <summary>Clients read the awake souls as bits, by the numbers of their slots.</summary>
    private static bool IsAwake(EquipSlot slot) => (slot.Player.Get(ObjPropDefine.PSAddEffect, 0) >> slot.Number & 1) == 1;

    private static void SetAwake(EquipSlot slot, bool isAwake)
    {
        // Only this slot's bit changes. Slots 1 and 6 awake make 2 + 64 = 66, and clearing slot 1
        // leaves 64. The shift binds tighter than the or in the next line.
        int others = slot.Player.Get(ObjPropDefine.PSAddEffect, 0) & ~(1 << slot.Number);
        slot.Player.Set(ObjPropDefine.PSAddEffect, isAwake ? others | 1 << slot.Number : others);
        Attributes.Recalculate(slot.Player);
    }

    /// <summary>
    /// False if the slot has no rule, the rule has no skill for this career, or the player hasn't
    /// learned it. The soul itself isn't looked at.
    /// </summary>
    private static bool HasSkill(EquipSlot slot) => RuleOf(slot.Player, slot.Number)?.SkillOf(slot.Player.Career) is > 0 and var skill
        && slot.Player.Record(PassivitySkillRecordName).Find(0, skill) >= 0;

    private static void InsertSoul(Player player, Item? stack, int number)
    {
        // Only a soul of class 1 and level 1 fits, and only into a slot without one. If the slot
        // has no rule, the comparison with null is false, so no minimum slot level applies.
        if (stack is null || EquipSlot.Find(player, number) is not { Soul: "" } slot
            || SoulOf(player, Bag.IdOf(stack)) is not { iSoulClass: 1, iLevel: 1 } soul
            || soul.strEquipType != slot.Info.strEquipType || soul.iLimitLevel > player.Level
            || slot.Level < RuleOf(player, number)?.NeedStrLvl
            || Price.Pay(player, Currency.Copper, player.World.Constant("EnchantCost")) != Payment.Done)
            return;
        Bag.TakeFromStack(stack, 1);
        slot.Soul = soul.strID;
        SendSuccess(player, MSGTYPE.EQUIP_SOUL_INLAY);
    }

    /// <summary>Takes no more food than the soul needs to reach the last level of its class.</summary>
    private static void FeedSoul(Player player, int number, string food, int count)
    {
        // A soul that has a next class to advance to can't be fed. Food must give more than 0
        // points, which the division below relies on.
        if (EquipSlot.Find(player, number) is not { } slot || SoulOf(player, slot.Soul) is not { iAdvanceSoul: "" } soul
            || SoulOf(player, food) is not { iLevel: 1, iSoulClass: 1, iSoulPoint: > 0 } foodSoul
            || (foodSoul.strSoulType != CommonSoulType && foodSoul.strEquipType != soul.strEquipType))
            return;
        // Rounds up, so that the last food may overshoot. With 100 points to the maximum, 15
        // present and 20 for each food, it is (100 - 15 + 19) / 20 = 5. At the last level with no
        // points it is 0, and the request ends before payment.
        int maxCount = (PointsToMaximum(player, soul) - slot.SoulPoints + foodSoul.iSoulPoint - 1) / foodSoul.iSoulPoint;
        count = Math.Min(count, maxCount);
        if (count < 1
            || Price.Pay(player, Currency.Copper, (long)player.World.Constant("PerfuseCost") * count, $"{food}:{count}") != Payment.Done)
            return;
        int points = slot.SoulPoints + (count * foodSoul.iSoulPoint);
        // One feeding can raise several levels. If the levels need 30 and 70, 115 points become 85
        // and then 15; the soul is now at its last level, so the remaining 15 are dropped.
        while (soul.strUpItem.Length > 0 && points >= soul.iUpAmount && SoulOf(player, soul.strUpItem) is { } next)
        {
            points -= soul.iUpAmount;
            soul = next;
        }
        (slot.Soul, slot.SoulPoints) = (soul.strID, soul.strUpItem.Length > 0 ? points : 0);
        SendSuccess(player, MSGTYPE.EQUIP_SOUL_UP);
    }

    /// <summary>The points from the start of a soul's level to the last level of its class.</summary>
    private static int PointsToMaximum(Player player, EnchantingInfo soul)
    {
        int points = 0;
        // Follows strUpItem from level to level until it is empty or has no row, so the chain in
        // the table must not form a circle.
        for (EnchantingInfo? step = soul; step is { strUpItem.Length: > 0 }; step = SoulOf(player, step.strUpItem))
            points += step.iUpAmount;
        return points;
    }

    /// <summary>
    /// Only a soul with a following class passes. The table writes the item as "id,count", so the
    /// comma is replaced to get the "id:count" that Price.Pay reads. The new class starts with 0
    /// points.
    /// </summary>
    private static void AdvanceSoul(Player player, int number)
    {
        if (EquipSlot.Find(player, number) is not { } slot || SoulOf(player, slot.Soul) is not { iAdvanceSoul.Length: > 0 } soul
            || Price.Pay(player, Currency.Copper, soul.iUpLevelCost, soul.iAdvanceItem.Replace(',', ':')) != Payment.Done)
            return;
        (slot.Soul, slot.SoulPoints) = (soul.iAdvanceSoul, 0);
        SendSuccess(player, MSGTYPE.EQUIP_SOUL_ADVANCE);
    }

    private static void LearnSkill(Player player, int number)
    {
        Record skills = player.Record(PassivitySkillRecordName);
        // The comparison is negated on purpose of null: without a soul it is false, so the request
        // is refused, while a plain "less than" would let it pass. A known skill is refused before
        // the item is taken, and the money part of the price is 0.
        if (EquipSlot.Find(player, number) is not { } slot || RuleOf(player, number) is not { } rule
            || !(SoulOf(player, slot.Soul)?.iSoulClass >= rule.NeedSoulStep)
            || rule.SkillOf(player.Career) is not (> 0 and var skill) || skills.Find(0, skill) >= 0
            || Price.Pay(player, Currency.Copper, 0, rule.NeedItem) != Payment.Done)
            return;
        skills.Add(skill, 1, SoulSkillType);
        SendSuccess(player, MSGTYPE.EQUIP_SOUL_LEARN_SKILL);
    }

    public static void UpdateAppearance(Player player)
    {
        player.Set(ObjPropDefine.PropSoulWeapon, AppearanceOf(player, WeaponSlot)?.Weapoms ?? "");
        player.Set(ObjPropDefine.PropSoulCloth, AppearanceOf(player, ClothesSlot)?.Model ?? "");
    }

    private static SoulFacadeTpl? AppearanceOf(Player player, int number)
    {
        // Without a slot or a soul the class counts as 0. The row with the highest class that
        // isn't above the soul's wins: with rows for 1, 3 and 5, class 4 looks like 3. Null if no
        // row fits.
        int soulClass = EquipSlot.Find(player, number) is { } slot ? SoulOf(player, slot.Soul)?.iSoulClass ?? 0 : 0;
        return player.World.Tables.Get<SoulFacadeData>().GetAll()
            .Where(row => row.Professional == player.Career && row.Gender == player.Sex && row.SoulClass <= soulClass)
            .MaxBy(row => row.SoulClass);
    }

    /// <summary>
    /// Null if the slot has no known soul, its package isn't a number or the pack is missing. The
    /// callers filter these out with OfType.
    /// </summary>
    private static PropPackNew? PackOf(EquipSlot slot) =>
        SoulOf(slot.Player, slot.Soul) is { } soul && int.TryParse(soul.strBasePackage, out int pack)
            ? slot.Player.World.Tables.Get<EnchantBasePackData>().Find(pack)
            : null;

    private static EnchantingInfo? SoulOf(Player player, string id) => player.World.Tables.Get<EnchantingData>().Find(id);

    private static SoulPosCfgTpl? RuleOf(Player player, int slot) => player.World.Tables.Get<SoulPosCfgData>().Find(slot);

    private static void SendSuccess(Player player, MSGTYPE message) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, message);
}
