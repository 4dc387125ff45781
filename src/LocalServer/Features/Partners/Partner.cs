using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>A partner whom a player has won.</summary>
internal readonly record struct Partner(Player Player, Item Item)
{
    public const string Talents = "pet_talent_rec";

    /// <summary>Of both containers. Whoever counts a new role's attributes may ask for them first.</summary>
    public const int Capacity = 50;

    public string Id => Item.Get(ObjPropDefine.PropConfig, "");

    public PartnerMainTpl Row => Player.World.Tables.Get<PartnerMainData>().GetTpl(Id)!;

    public int Level => Item.Get("Level", 1);

    public int Step => Item.Get("StepLevel", 0);

    public int Star => Item.Get("StarLevel", 1);

    public PartnerWorkState Work => (PartnerWorkState)Item.Get("Work", 0);

    public PartnerGrowth Growth => new(Id, Level, Step, Star);

    /// <summary>All that he can know.</summary>
    public string[] OwnSkills => [.. Row.skillArray, Row.AwakenSkill, Row.AwakenWeapon];

    public int WeaponLevel => LevelOf(Row.AwakenWeapon);

    /// <summary>When he can fight again, in seconds since 1970.</summary>
    public long RestedAt => Item.Get("WorkCD", 0L) + Row.DeadCD;

    public bool IsRested => RestedAt <= Player.World.Seconds;

    public Record Gifts => Item.Record(Talents);

    /// <summary>Whom a newer version of the game doesn't know any more stays among what is saved, and does nothing.</summary>
    public static Partner[] All(Player player) => [.. player.Container(VIEWPORT_PARTNER, Capacity).Items
        .Select(item => new Partner(player, item))
        .Where(static partner => partner.Player.World.Tables.Get<PartnerMainData>().HasKey(partner.Id))];

    /// <summary>Null for one whom the player hasn't won.</summary>
    public static Partner? Find(Player player, string id) => Find(player, partner => partner.Id == id);

    /// <summary>Who walks with the player, or null.</summary>
    public static Partner? Fighting(Player player) => Find(player, static partner => partner.Work == PartnerWorkState.InFight);

    public static PartnerPackages Packages(Player player)
    {
        TableSource tables = player.World.Tables;
        return new(tables.Get<PartnerLevelData>(), tables.Get<PartnerOrderData>(), tables.Get<PartnerStarData>(),
            tables.Get<PartnerFightPackageData>(),
            tables.Get<PartnerAddPackageData>(), tables.Get<PassiveSkillLvUpData>());
    }

    /// <summary>His own attack and critical hits.</summary>
    public PropPackNew Own() => Packages(Player).Own(Growth, TemplateUtilTools.IntParse(Row.AwakenWeapon), WeaponLevel);

    /// <summary>The level of one of his skills; 0 for one that he doesn't know.</summary>
    public int LevelOf(string skill) => SkillItem(skill)?.Get("Level", 0) ?? 0;

    public Item? SkillItem(string skill) =>
        Player.Container(VIEWPORT_PARTNER_SKILL, Capacity).Items.FirstOrDefault(item => item.Get(ObjPropDefine.PropConfig, "") == skill);

    public void Learn(string skill)
    {
        Container skills = Player.Container(VIEWPORT_PARTNER_SKILL);
        if (SkillItem(skill) is null)
            skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill), ("Level", 1));
    }

    /// <summary>Finds out again how strong he is, after anything about him has changed.</summary>
    public void Rate()
    {
        PropPackNew own = Own();
        PartnerGiftData gifts = Player.World.Tables.Get<PartnerGiftData>();
        int talents = Gifts.Rows.Sum(row => gifts.GetTpl((string)row[0])?.PartnerScore ?? 0);
        Item.Set("PetScore", Row.PartnerScore + (own.AttackAdd * 2) + (own.CritAdd * 3) + talents);
        Companions.Strengthen(this);
        Fights.Attributes.Count(Player);
    }

    private static Partner? Find(Player player, Func<Partner, bool> isWanted) =>
        All(player).Where(isWanted).Select(static partner => (Partner?)partner).FirstOrDefault();
}
