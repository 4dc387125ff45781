using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// Punishes attacks on peaceful players of the same nation. The attacker's name is grey for a while, and each kill adds guilt. With much
/// guilt the name is red, and the next death in the open world leads to jail. Guilt can be bought off, in jail for twice the price, which
/// also shortens the time there.
/// </summary>
public sealed class Crimes : IFeature
{
    private const int GuiltPerKill = 10;
    private const int RedNameGuilt = 30;
    private const int GreyName = 1, RedName = 2;
    private const int JailPriceFactor = 2;
    private const float MaxNpcDistance = 15;

    private static readonly TimeSpan s_greyNameTime = TimeSpan.FromSeconds(60);

    private enum ClientMessage
    {
        BuyOffGuilt = 1,
    }

    private sealed class LastAttack
    {
        public TimeSpan GreyUntil { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnPlayerKilled(static (victim, killer) =>
        {
            // It is no crime to kill a player of another nation or a criminal, nor for a bounty hunter and the target to kill each other.
            if (victim.Nation == killer.Nation && !IsCriminal(victim) && !Bounties.IsHuntBetween(victim, killer))
                SetGuilt(killer, GuiltOf(killer) + GuiltPerKill);
        });
        features.OnEntering(ShowName);
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            if (player.IsDead && player.Scene is { Run: null } && !JailTerms.IsJailed(player) && GuiltOf(player) >= RedNameGuilt)
                JailTerms.SentenceCriminal(player, GuiltOf(player));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, ClientMessage.BuyOffGuilt,
            static (player, request) => BuyOffGuilt(player, request.Int()));
    }

    public static int GuiltOf(Player player) => player.Get(ObjPropDefine.CriminalValue, 0);

    public static void SetGuilt(Player player, int guilt)
    {
        player.Set(ObjPropDefine.CriminalValue, Math.Max(0, guilt));
        ShowName(player);
    }

    /// <summary>Whether the fighter's name is red or grey. Attacking such a fighter is no crime.</summary>
    public static bool IsCriminal(Fighter fighter) => fighter.Get(ObjPropDefine.CrimeState, 0) != 0;

    /// <summary>Punishes an attack on a peaceful player of the same nation, or on that player's partner.</summary>
    public static void CheckAttack(Player player, Fighter target)
    {
        target = (target as Companion)?.Owner ?? target;
        if (target is not Player victim || victim.Nation != player.Nation || IsCriminal(victim) || Sides.AreEnemies(victim, player))
            return;
        player.State<LastAttack>().GreyUntil = ServerLoop.Now + s_greyNameTime;
        ShowName(player);
        player.World.After(s_greyNameTime, () => ShowName(player));
    }

    /// <summary>Whether an NPC who offers this button is near the player.</summary>
    public static bool IsNearNpcWith(Player player, string button) =>
        player.Scene?.Entities.Any(entity => entity.Position.DistanceTo(player.Position) <= MaxNpcDistance
            && player.World.Tables.Get<NpcFuncClientData>().Find(entity.Get(ObjPropDefine.PropConfig, ""))?.ButtonName == button) == true;

    private static void ShowName(Player player) =>
        player.Set(ObjPropDefine.CrimeState, GuiltOf(player) >= RedNameGuilt ? RedName
            : ServerLoop.Now < player.State<LastAttack>().GreyUntil ? GreyName : 0);

    private static void BuyOffGuilt(Player player, int guilt)
    {
        bool isJailed = JailTerms.IsJailed(player);
        if (guilt < 1 || guilt > GuiltOf(player) || !IsNearNpcWith(player, isJailed ? "JailNpc" : "CrimeNpc"))
            return;
        if (!Purse.PayGold(player, (long)guilt * player.World.Constant("DecreaseCrimeVal") * (isJailed ? JailPriceFactor : 1)))
            return;
        SetGuilt(player, GuiltOf(player) - guilt);
        if (isJailed)
            JailTerms.ReduceGuilt(player, guilt);
    }
}
