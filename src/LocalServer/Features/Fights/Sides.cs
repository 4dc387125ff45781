/*
 * Tells whether one fighter may harm another, from the fight rule of their scene and the
 * properties of both. AreEnemies puts owners in place of companions, drops impossible pairs and
 * then takes the first matching case of its switch; in open scenes the last question is IsChosen,
 * which reads the attacker's fight mode. Nothing is stored, so a changed property counts from the
 * next call. The answer can differ when the two swap places, so the attacker must come first.
 */
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Prison;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Decides which fighters are enemies. Clients have similar rules.</summary>
internal static class Sides
{
    public static bool AreEnemies(Fighter attacker, Fighter target)
    {
        (attacker, target) = ((attacker as Companion)?.Owner ?? attacker, (target as Companion)?.Owner ?? target);
        // After the swap, a player and the player's own companion are the same fighter, and so are
        // never enemies.
        if (attacker == target || attacker.Scene is not { } scene || scene != target.Scene || (attacker is Monster && target is Monster))
            return false;
        // The order matters. Camps, nations, guilds and peace also bind monsters, because the case
        // for monsters comes after them. Duels and hunts come before the team check, so team
        // members can still duel each other.
        return scene.FightRule switch
        {
            FightRule.Camps => Differ(attacker, target, ObjPropDefine.PropCamp),
            FightRule.Nations => Differ(attacker, target, ObjPropDefine.PropNation),
            FightRule.Guilds => !AreInSameGuild(attacker, target),
            FightRule.Peace => false,
            _ when attacker is Monster || target is Monster => true,
            FightRule.Open when target is Building =>
                attacker.Get(ObjPropDefine.IsAttackGuildFlag, 0) == 1 && !AreInSameGuild(attacker, target),
            FightRule.Open when AreInSameDuel(attacker, target) || Hunts(attacker, target) || Hunts(target, attacker) => true,
            FightRule.Open =>
                !AreInSameTeam(attacker, target) && (Differ(attacker, target, ObjPropDefine.PropCamp) || CarriesVictim(target)
                    || IsChosen(attacker, target)),
            _ => false,
        };
    }

    /// <summary>
    /// Whether the attacker's own choice makes the target an enemy. Travellers only choose criminals. Players decide by their fight mode.
    /// Only the mode against criminals allows attacks on newcomers.
    /// </summary>
    private static bool IsChosen(Fighter attacker, Fighter target) =>
        attacker is Player { Traveller: not null } ? Crimes.IsCriminal(target) : (PkT)attacker.Get(ObjPropDefine.PKModel, 0) switch
        {
            PkT.PT_ATT_CRIME => Crimes.IsCriminal(target),
            _ when target is Player player && player.Level <= player.World.Constant("NewPlayerProtectLv") => false,
            PkT.PT_GUILD => !AreInSameGuild(attacker, target),
            PkT.PT_NATION => Differ(attacker, target, ObjPropDefine.PropNation),
            PkT.PT_KILL_ALL => true,
            _ => false,
        };

    private static bool CarriesVictim(Fighter fighter) => fighter.Get(ObjPropDefine.PropKidnap, 0) > 0;

    /// <summary>
    /// Without a duel the pattern fails, so two fighters who both have none don't match.
    /// </summary>
    private static bool AreInSameDuel(Fighter attacker, Fighter target) => attacker.Duel is { HasBegun: true } duel && duel == target.Duel;

    /// <summary>Whether the attacker hunts the target, for a bounty for example.</summary>
    private static bool Hunts(Fighter attacker, Fighter target) =>
        attacker.Get(ObjPropDefine.PropChaseName, "") is { Length: > 0 } hunted && (target as Player)?.Name == hunted;

    /// <summary>
    /// A missing property counts as 0: two fighters without a nation don't differ, but 0 and 2 do.
    /// </summary>
    private static bool Differ(Fighter attacker, Fighter target, string property) => attacker.Get(property, 0) != target.Get(property, 0);

    /// <summary>
    /// Team 0 is no team, so two players without one aren't allies.
    /// </summary>
    public static bool AreInSameTeam(Fighter attacker, Fighter target) =>
        attacker.Get(ObjPropDefine.PropTeamID, 0) is not 0 and var team && team == target.Get(ObjPropDefine.PropTeamID, 0);

    /// <summary>
    /// Two fighters without a guild aren't guild mates, so under the guild rule they are enemies.
    /// </summary>
    private static bool AreInSameGuild(Fighter attacker, Fighter target) =>
        attacker.Get(ObjPropDefine.PropGuildName, "") is { Length: > 0 } guild && guild == target.Get(ObjPropDefine.PropGuildName, "");
}
