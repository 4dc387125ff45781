using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// Whoever kills the peaceful loads guilt upon himself. With much of it his name is red, and the next death ends in jail. Guilt can be bought off, in jail for twice
/// the price.
/// </summary>
public sealed class Crimes : IFeature
{
    private const int Murder = 10;
    private const int Red = 30;
    private const int RedName = 2;
    private const int PriceInJail = 2;
    private const float Near = 15;

    private enum Wish
    {
        LessGuilt = 1,
    }

    public void Register(FeatureTable features)
    {
        features.OnFall(static (fallen, killer) =>
        {
            // Who belongs to another nation, has killed himself, or is hunted for a price, is no peaceful man.
            if (fallen.Nation == killer.Nation && GuiltOf(fallen) < Red && !Bounties.AreAtOdds(fallen, killer))
                SetGuilt(killer, GuiltOf(killer) + Murder);
        });
        features.OnChange(ObjPropDefine.PropDead, static player =>
        {
            if (player.IsDead && player.Scene is { Run: null } && !Yard.Holds(player) && GuiltOf(player) >= Red)
                Yard.Condemn(player, GuiltOf(player));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Wish.LessGuilt, static (player, request) => Atone(player, request.Int()));
    }

    public static int GuiltOf(Player player) => player.Get(ObjPropDefine.CriminalValue, 0);

    public static void SetGuilt(Player player, int guilt)
    {
        player.Set(ObjPropDefine.CriminalValue, Math.Max(0, guilt));
        player.Set(ObjPropDefine.CrimeState, guilt >= Red ? RedName : 0);
    }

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
