using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// Whoever kills the peaceful loads guilt upon himself. With much of it his name is red, and the next death ends in jail. Guilt can be bought off, in jail for twice
/// the price. Whoever only strikes them has a gray name for a while, and may be struck in return.
/// </summary>
public sealed class Crimes : IFeature
{
    private const int Murder = 10;
    private const int Red = 30;
    private const int GrayName = 1;
    private const int RedName = 2;
    private const int PriceInJail = 2;
    private const float Near = 15;

    private static readonly TimeSpan s_anger = TimeSpan.FromSeconds(60);

    /// <summary>Until when his name is gray.</summary>
    private sealed class Brawl
    {
        public TimeSpan Until { get; set; }
    }

    private enum Wish
    {
        LessGuilt = 1,
    }

    public void Register(FeatureTable features)
    {
        features.OnFall(static (fallen, killer) =>
        {
            if (IsInnocent(fallen, killer))
                SetGuilt(killer, GuiltOf(killer) + Murder);
        });
        features.OnChange(ObjPropDefine.PropDead, static player =>
        {
            if (player.IsDead && player.Scene is { Run: null } && !Yard.Holds(player) && GuiltOf(player) >= Red)
                Yard.Condemn(player, GuiltOf(player));
        });
        features.OnArriving(ShowName);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Wish.LessGuilt, static (player, request) => Atone(player, request.Int()));
    }

    public static int GuiltOf(Player player) => player.Get(ObjPropDefine.CriminalValue, 0);

    public static void SetGuilt(Player player, int guilt)
    {
        player.Set(ObjPropDefine.CriminalValue, Math.Max(0, guilt));
        ShowName(player);
    }

    /// <summary>Whether his name is gray or red, so that everybody may go after him.</summary>
    internal static bool IsWicked(Player player) => player.Get(ObjPropDefine.CrimeState, 0) != 0;

    /// <summary>One player has struck another in the open.</summary>
    internal static void Strike(Player attacker, Player victim)
    {
        if (attacker.Traveller is not null || victim.Scene is not { Run: null } || victim.Bout is not null || !IsInnocent(victim, attacker) || (Sides.AreEnemies(victim, attacker) && !IsWicked(attacker)))
            return;
        attacker.State<Brawl>().Until = ServerLoop.Now + s_anger;
        ShowName(attacker);
        attacker.World.After(s_anger, () => ShowName(attacker));
    }

    /// <summary>Who belongs to another nation, has a gray or red name, has struck himself, or is hunted for a price, is no peaceful man.</summary>
    private static bool IsInnocent(Player victim, Player attacker) =>
        victim != attacker && victim.Nation == attacker.Nation && !IsWicked(victim) && !Bounties.AreAtOdds(victim, attacker);

    private static void ShowName(Player player) =>
        player.Set(ObjPropDefine.CrimeState, GuiltOf(player) >= Red ? RedName : player.State<Brawl>().Until > ServerLoop.Now ? GrayName : 0);

    /// <summary>Whether somebody who offers that button to players is beside him.</summary>
    public static bool IsServed(Player player, string button) => player.Scene?.Bodies.Any(body => body.Place.DistanceTo(player.Place) <= Near
        && player.World.Tables.Get<NpcFuncClientData>().Find(body.Get(ObjPropDefine.PropConfig, ""))?.ButtonName == button) == true;

    private static void Atone(Player player, int guilt)
    {
        bool isJailed = Yard.Holds(player);
        if (guilt < 1 || guilt > GuiltOf(player) || !IsServed(player, isJailed ? "JailNpc" : "CrimeNpc"))
            return;
        if (Purse.PayGold(player, (long)guilt * player.World.Constant("DecreaseCrimeVal") * (isJailed ? PriceInJail : 1)))
            SetGuilt(player, GuiltOf(player) - guilt);
    }
}
