using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>
/// A soul lives in a slot. It grows with other souls that it is fed, rises into the next class, and can be taught to
/// answer when its owner strikes.
/// </summary>
internal sealed class Souls : IFeature
{
    private const int Feeds = 1;
    private const int WeaponSlot = 1;
    private const int ClothesSlot = 6;
    private const int SkillOfSouls = 1;
    private const string Answered = "buff_soul";

    /// <summary>Of so many blows, one is answered by each soul that can.</summary>
    private const int Blows = 30;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_INLAY,
            (player, request) => LetIn(player, Bag.At(player, request.Int()), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_UP,
            (player, request) => Feed(player, request.Int(), request.Text(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_ADVANCE,
            (player, request) => Advance(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_LEARN_SKILL,
            (player, request) => Teach(player, request.Int()));
        features.OnChange(EquStrengthenRecordId, Shine);
        features.OnCount(player => EquipSlot.All(player).Select(PackOf).OfType<PropPackNew>());
        features.OnCount(player => EquipSlot.All(player).Where(IsAwake).Select(PackOf).OfType<PropPackNew>(), isBrief: true);

        // They may have answered just before he left, or before somebody took his likeness.
        features.OnArriving(static player =>
        {
            player.Set(ObjPropDefine.PSAddEffect, 0);
            Attributes.Count(player);
        });
    }

    /// <summary>
    /// A player has struck somebody. Now and then a soul answers: its attributes count twice for a while, and others see it in his blows.
    /// </summary>
    public static void Call(Player player)
    {
        if (EquipSlot.Find(player, Random.Shared.Next(Blows)) is not { } slot || IsAwake(slot) || !Knows(slot))
            return;
        Wake(slot, isAwake: true);
        Buffs.Give(player, Answered, player);
        player.World.After(
            TimeSpan.FromSeconds(player.World.Rules.Get<BuffRules>().Find(Answered)!.Seconds), () => Wake(slot, isAwake: false));
    }

    /// <summary>Clients know them by the numbers of their slots.</summary>
    private static bool IsAwake(EquipSlot slot) => (slot.Player.Get(ObjPropDefine.PSAddEffect, 0) >> slot.Number & 1) == 1;

    private static void Wake(EquipSlot slot, bool isAwake)
    {
        int others = slot.Player.Get(ObjPropDefine.PSAddEffect, 0) & ~(1 << slot.Number);
        slot.Player.Set(ObjPropDefine.PSAddEffect, isAwake ? others | 1 << slot.Number : others);
        Attributes.Count(slot.Player);
    }

    private static bool Knows(EquipSlot slot) => RuleOf(slot.Player, slot.Number)?.SkillOf(slot.Player.Job) is > 0 and var skill
        && slot.Player.Record(PassivitySkillRecordName).Find(0, skill) >= 0;

    private static void LetIn(Player player, Item? stack, int number)
    {
        if (stack is null || EquipSlot.Find(player, number) is not { Soul: "" } slot
            || SoulOf(player, Bag.IdOf(stack)) is not { iSoulClass: 1, iLevel: 1 } soul
            || soul.strEquipType != slot.Info.strEquipType || soul.iLimitLevel > player.Level
            || slot.Level < RuleOf(player, number)?.NeedStrLvl
            || Price.Pay(player, Currency.Copper, player.World.Constant("EnchantCost")) != Payment.Done)
            return;
        Bag.TakeFrom(stack, 1);
        slot.Soul = soul.strID;
        Answer(player, MSGTYPE.EQUIP_SOUL_INLAY);
    }

    /// <summary>Souls eat souls of their own slot, and those that fit everywhere. None is wasted on one that is full.</summary>
    private static void Feed(Player player, int number, string food, int count)
    {
        if (EquipSlot.Find(player, number) is not { } slot || SoulOf(player, slot.Soul) is not { iAdvanceSoul: "" } soul
            || SoulOf(player, food) is not { iLevel: 1, iSoulClass: 1, iSoulPoint: > 0 } meal
            || (meal.strSoulType != Feeds && meal.strEquipType != soul.strEquipType))
            return;
        int wanted = (Missing(player, soul) - slot.SoulPoints + meal.iSoulPoint - 1) / meal.iSoulPoint;
        count = Math.Min(count, wanted);
        if (count < 1
            || Price.Pay(player, Currency.Copper, (long)player.World.Constant("PerfuseCost") * count, $"{food}:{count}") != Payment.Done)
            return;
        int points = slot.SoulPoints + (count * meal.iSoulPoint);
        while (soul.strUpItem.Length > 0 && points >= soul.iUpAmount && SoulOf(player, soul.strUpItem) is { } next)
        {
            points -= soul.iUpAmount;
            soul = next;
        }
        (slot.Soul, slot.SoulPoints) = (soul.strID, soul.strUpItem.Length > 0 ? points : 0);
        Answer(player, MSGTYPE.EQUIP_SOUL_UP);
    }

    /// <summary>The points from the beginning of a soul's level to the end of its class.</summary>
    private static int Missing(Player player, EnchantingInfo soul)
    {
        int points = 0;
        for (EnchantingInfo? step = soul; step is { strUpItem.Length: > 0 }; step = SoulOf(player, step.strUpItem))
            points += step.iUpAmount;
        return points;
    }

    private static void Advance(Player player, int number)
    {
        if (EquipSlot.Find(player, number) is not { } slot || SoulOf(player, slot.Soul) is not { iAdvanceSoul.Length: > 0 } soul
            || Price.Pay(player, Currency.Copper, soul.iUpLevelCost, soul.iAdvanceItem.Replace(',', ':')) != Payment.Done)
            return;
        (slot.Soul, slot.SoulPoints) = (soul.iAdvanceSoul, 0);
        Answer(player, MSGTYPE.EQUIP_SOUL_ADVANCE);
    }

    private static void Teach(Player player, int number)
    {
        Record skills = player.Record(PassivitySkillRecordName);
        if (EquipSlot.Find(player, number) is not { } slot || RuleOf(player, number) is not { } rule
            || !(SoulOf(player, slot.Soul)?.iSoulClass >= rule.NeedSoulStep)
            || rule.SkillOf(player.Job) is not (> 0 and var skill) || skills.Find(0, skill) >= 0
            || Price.Pay(player, Currency.Copper, 0, rule.NeedItem) != Payment.Done)
            return;
        skills.Add(skill, 1, SkillOfSouls);
        Answer(player, MSGTYPE.EQUIP_SOUL_LEARN_SKILL);
    }

    /// <summary>Everybody sees the souls of the weapon and of the clothes.</summary>
    private static void Shine(Player player)
    {
        player.Set(ObjPropDefine.PropSoulWeapon, LookOf(player, WeaponSlot)?.Weapoms ?? "");
        player.Set(ObjPropDefine.PropSoulCloth, LookOf(player, ClothesSlot)?.Model ?? "");
    }

    private static SoulFacadeTpl? LookOf(Player player, int number)
    {
        int shown = EquipSlot.Find(player, number) is { } slot ? SoulOf(player, slot.Soul)?.iSoulClass ?? 0 : 0;
        return player.World.Tables.Get<SoulFacadeData>().GetAll()
            .Where(look => look.Professional == player.Job && look.Gender == player.Sex && look.SoulClass <= shown)
            .MaxBy(look => look.SoulClass);
    }

    private static PropPackNew? PackOf(EquipSlot slot) =>
        SoulOf(slot.Player, slot.Soul) is { } soul && int.TryParse(soul.strBasePackage, out int pack)
            ? slot.Player.World.Tables.Get<EnchantBasePackData>().Find(pack)
            : null;

    private static EnchantingInfo? SoulOf(Player player, string id) => player.World.Tables.Get<EnchantingData>().Find(id);

    private static SoulPosCfgTpl? RuleOf(Player player, int slot) => player.World.Tables.Get<SoulPosCfgData>().Find(slot);

    private static void Answer(Player player, MSGTYPE about) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, about);
}
