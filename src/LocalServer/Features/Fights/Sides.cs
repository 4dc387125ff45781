using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Prison;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Decides who can fight whom. Clients have the same rules.</summary>
internal static class Sides
{
    public static bool AreEnemies(Fighter one, Fighter other)
    {
        (one, other) = ((one as Companion)?.Owner ?? one, (other as Companion)?.Owner ?? other);
        if (one == other || one.Scene is not { } scene || scene != other.Scene || (one is Monster && other is Monster))
            return false;
        return scene.FightRule switch
        {
            FightRule.Camps => Differ(one, other, ObjPropDefine.PropCamp),
            FightRule.Nations => Differ(one, other, ObjPropDefine.PropNation),
            FightRule.Guilds => !AreOfOneGuild(one, other),
            FightRule.Peace => false,
            _ when one is Monster || other is Monster => true,
            FightRule.Open when other is Building => one.Get(ObjPropDefine.IsAttackGuildFlag, 0) == 1 && !AreOfOneGuild(one, other),
            FightRule.Open when AreInOneBout(one, other) || Hunts(one, other) || Hunts(other, one) => true,
            FightRule.Open =>
                !AreOfOneTeam(one, other) && (Differ(one, other, ObjPropDefine.PropCamp) || CarriesOff(other) || IsChosen(one, other)),
            _ => false,
        };
    }

    /// <summary>
    /// Whether a fighter's own choice makes the other one an enemy. Travellers only attack criminals. Players decide by their fight mode.
    /// Newcomers are protected, except if they are criminals.
    /// </summary>
    private static bool IsChosen(Fighter one, Fighter other) =>
        one is Player { Traveller: not null } ? Crimes.IsCriminal(other) : (PkT)one.Get(ObjPropDefine.PKModel, 0) switch
        {
            PkT.PT_ATT_CRIME => Crimes.IsCriminal(other),
            _ when other is Player player && player.Level <= player.World.Constant("NewPlayerProtectLv") => false,
            PkT.PT_GUILD => !AreOfOneGuild(one, other),
            PkT.PT_NATION => Differ(one, other, ObjPropDefine.PropNation),
            PkT.PT_KILL_ALL => true,
            _ => false,
        };

    /// <summary>A player who carries off a prisoner can be attacked by everybody.</summary>
    private static bool CarriesOff(Fighter one) => one.Get(ObjPropDefine.PropKidnap, 0) > 0;

    private static bool AreInOneBout(Fighter one, Fighter other) => one.Duel is { HasBegun: true } bout && bout == other.Duel;

    /// <summary>A bounty hunter can attack his target, and the target can defend himself.</summary>
    private static bool Hunts(Fighter one, Fighter other) =>
        one.Get(ObjPropDefine.PropChaseName, "") is { Length: > 0 } hunted && (other as Player)?.Name == hunted;

    private static bool Differ(Fighter one, Fighter other, string property) => one.Get(property, 0) != other.Get(property, 0);

    public static bool AreOfOneTeam(Fighter one, Fighter other) =>
        one.Get(ObjPropDefine.PropTeamID, 0) is not 0 and var team && team == other.Get(ObjPropDefine.PropTeamID, 0);

    private static bool AreOfOneGuild(Fighter one, Fighter other) =>
        one.Get(ObjPropDefine.PropGuildName, "") is { Length: > 0 } guild && guild == other.Get(ObjPropDefine.PropGuildName, "");
}
