using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// Whoever strikes the peaceful has a grey name for a while, and whoever kills them loads guilt upon himself. With much of it his name is
/// red, and the next death ends in jail. Guilt can be bought off, in jail for twice the price, which also shortens the time there.
/// </summary>
public sealed class Crimes : IFeature
{
    private const int Murder = 10;
    private const int Red = 30;
    private const int GreyName = 1, RedName = 2;
    private const int PriceInJail = 2;
    private const float Near = 15;

    private static readonly TimeSpan s_outrage = TimeSpan.FromSeconds(60);

    private enum Wish
    {
        LessGuilt = 1,
    }

    private sealed class Blame
    {
        public TimeSpan Ends { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnPlayerKilled(static (fallen, killer) =>
        {
            // Who belongs to another nation, has killed himself, or is hunted for a price, is no peaceful man.
            if (fallen.Nation == killer.Nation && !IsCriminal(fallen) && !Bounties.IsHuntBetween(fallen, killer))
                SetGuilt(killer, GuiltOf(killer) + Murder);
        });
        features.OnEntering(ShowName);
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            if (player.IsDead && player.Scene is { Run: null } && !JailTerms.IsJailed(player) && GuiltOf(player) >= Red)
                JailTerms.SentenceCriminal(player, GuiltOf(player));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Wish.LessGuilt, static (player, request) => Atone(player, request.Int()));
    }

    public static int GuiltOf(Player player) => player.Get(ObjPropDefine.CriminalValue, 0);

    public static void SetGuilt(Player player, int guilt)
    {
        player.Set(ObjPropDefine.CriminalValue, Math.Max(0, guilt));
        ShowName(player);
    }

    /// <summary>Whether his name is red or grey: then whoever defends himself may strike him, and does no wrong.</summary>
    public static bool IsCriminal(Fighter one) => one.Get(ObjPropDefine.CrimeState, 0) != 0;

    /// <summary>Somebody strikes another one, who may be peaceful.</summary>
    public static void CheckAttack(Player player, Fighter struck)
    {
        struck = (struck as Companion)?.Owner ?? struck;
        if (struck is not Player victim || victim.Nation != player.Nation || IsCriminal(victim) || Sides.AreEnemies(victim, player))
            return;
        player.State<Blame>().Ends = ServerLoop.Now + s_outrage;
        ShowName(player);
        player.World.After(s_outrage, () => ShowName(player));
    }

    /// <summary>Whether somebody who offers that button to players is beside him.</summary>
    public static bool IsNearNpcWith(Player player, string button) =>
        player.Scene?.Entities.Any(entity => entity.Position.DistanceTo(player.Position) <= Near
            && player.World.Tables.Get<NpcFuncClientData>().Find(entity.Get(ObjPropDefine.PropConfig, ""))?.ButtonName == button) == true;

    private static void ShowName(Player player) =>
        player.Set(ObjPropDefine.CrimeState, GuiltOf(player) >= Red ? RedName : ServerLoop.Now < player.State<Blame>().Ends ? GreyName : 0);

    private static void Atone(Player player, int guilt)
    {
        bool isJailed = JailTerms.IsJailed(player);
        if (guilt < 1 || guilt > GuiltOf(player) || !IsNearNpcWith(player, isJailed ? "JailNpc" : "CrimeNpc"))
            return;
        if (!Purse.PayGold(player, (long)guilt * player.World.Constant("DecreaseCrimeVal") * (isJailed ? PriceInJail : 1)))
            return;
        SetGuilt(player, GuiltOf(player) - guilt);
        if (isJailed)
            JailTerms.ReduceGuilt(player, guilt);
    }
}
