using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>A partner who has joined a player.</summary>
internal readonly record struct Partner(Player Player, Item Item)
{
    public const string TalentRecord = "pet_talent_rec";

    /// <summary>
    /// The size of the containers for partners and for their skills. Calls that may create one must pass it, since attributes may be
    /// computed before a new role has them.
    /// </summary>
    public const int Capacity = 50;

    public string Id => Item.Get(ObjPropDefine.PropConfig, "");

    public PartnerMainTpl Row => Player.World.Tables.Get<PartnerMainData>().GetTpl(Id)!;

    public int Level => Item.Get("Level", 1);

    public int Step => Item.Get("StepLevel", 0);

    public int Star => Item.Get("StarLevel", 1);

    public PartnerWorkState Work => (PartnerWorkState)Item.Get("Work", 0);

    public PartnerGrowth Growth => new(Id, Level, Step, Star);

    /// <summary>The partner's skills, learned or not.</summary>
    public string[] OwnSkills => [.. Row.skillArray, Row.AwakenSkill, Row.AwakenWeapon];

    public int WeaponLevel => LevelOf(Row.AwakenWeapon);

    /// <summary>When the partner can fight again, in seconds since 1970.</summary>
    public long RestedAt => Item.Get("WorkCD", 0L) + Row.DeadCD;

    public bool IsRested => RestedAt <= Player.World.UnixTime;

    public Record Gifts => Item.Record(TalentRecord);

    /// <summary>The player's partners. Saved ones that the tables no longer contain are left out.</summary>
    public static Partner[] All(Player player) => [.. player.Container(VIEWPORT_PARTNER, Capacity).Items
        .Select(item => new Partner(player, item))
        .Where(static partner => partner.Player.World.Tables.Get<PartnerMainData>().HasKey(partner.Id))];

    /// <summary>The partner, or null if it hasn't joined the player.</summary>
    public static Partner? Find(Player player, string id) => Find(player, partner => partner.Id == id);

    /// <summary>The partner who fights beside the player, or null.</summary>
    public static Partner? Fighting(Player player) => Find(player, static partner => partner.Work == PartnerWorkState.InFight);

    public static PartnerPackages Packages(Player player)
    {
        TableSource tables = player.World.Tables;
        return new(tables.Get<PartnerLevelData>(), tables.Get<PartnerOrderData>(), tables.Get<PartnerStarData>(),
            tables.Get<PartnerFightPackageData>(),
            tables.Get<PartnerAddPackageData>(), tables.Get<PassiveSkillLvUpData>());
    }

    /// <summary>The partner's own attack and critical hits.</summary>
    public PropPackNew OwnAttributes() => Packages(Player).Own(Growth, TemplateUtilTools.IntParse(Row.AwakenWeapon), WeaponLevel);

    /// <summary>The level of a skill; 0 if the partner hasn't learned it.</summary>
    public int LevelOf(string skill) => SkillItem(skill)?.Get("Level", 0) ?? 0;

    public Item? SkillItem(string skill) =>
        Player.Container(VIEWPORT_PARTNER_SKILL, Capacity).Items.FirstOrDefault(item => item.Get(ObjPropDefine.PropConfig, "") == skill);

    public void Learn(string skill)
    {
        Container skills = Player.Container(VIEWPORT_PARTNER_SKILL);
        if (SkillItem(skill) is null)
            skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill), ("Level", 1));
    }

    /// <summary>Updates the partner's score and strength.</summary>
    public void UpdateScore()
    {
        PropPackNew own = OwnAttributes();
        PartnerGiftData gifts = Player.World.Tables.Get<PartnerGiftData>();
        int talents = Gifts.Rows.Sum(row => gifts.GetTpl((string)row[0])?.PartnerScore ?? 0);
        Item.Set("PetScore", Row.PartnerScore + (own.AttackAdd * 2) + (own.CritAdd * 3) + talents);
        Companions.UpdateStrength(this);
        Fights.Attributes.Recalculate(Player);
    }

    private static Partner? Find(Player player, Func<Partner, bool> predicate) =>
        All(player).Where(predicate).Select(static partner => (Partner?)partner).FirstOrDefault();
}
