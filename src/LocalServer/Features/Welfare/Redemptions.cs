/*
 * Keeps a 64-bit set of missed activities and a count of used redemptions for each player.
 * RecordMissed rewrites both for a new day. Redeem, which runs when a client asks for a reward,
 * checks them, gives the award and only then updates them. Both methods compute an activity's bit
 * in the same way, so they must change together.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>Players can redeem part of the awards of activities that they missed yesterday, a few times a day.</summary>
public sealed class Redemptions : IFeature
{
    private const int FlagBits = 64;
    private const int GetReward = 1;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropRedemptionsFlags, 0L);
            player.Set(ObjPropDefine.PropRedemptionsNum, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_COMPENSATE_REWARD, static (player, request) =>
        {
            // The request holds the operation first and the activity type second, so the order of
            // the two reads matters.
            if (request.Int() == GetReward)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_COMPENSATE_REWARD, GetReward, Redeem(player, request.Int()));
        });
    }

    /// <summary>Records at the start of a day which activities the player missed yesterday.</summary>
    /// <param name="isMissed">Whether the player could have done an activity yesterday, and didn't.</param>
    internal static void RecordMissed(Player player, Func<int, bool> isMissed)
    {
        // Replaces the old set instead of adding to it, so activities left from earlier days
        // lapse. Type 70 gets bit 70 % 64 = 6, which type 6 would share, so the types in the table
        // need distinct remainders.
        player.Set(ObjPropDefine.PropRedemptionsFlags, player.World.Tables.Get<RedemptionsData>().GetAll()
            .Where(row => isMissed(row.Type)).Aggregate(0L, static (bits, row) => bits | 1L << (row.Type % FlagBits)));
        player.Set(ObjPropDefine.PropRedemptionsNum, 0);
    }

    private static ERedemptionsResult Redeem(Player player, int type)
    {
        long flags = player.Get(ObjPropDefine.PropRedemptionsFlags, 0L), bit = 1L << (type % FlagBits);
        int used = player.Get(ObjPropDefine.PropRedemptionsNum, 0);
        if (player.World.Tables.Get<RedemptionsData>().Find(type) is not { } row || (flags & bit) == 0)
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_NOT_FOUND;
        if (used >= player.World.Constant("RedemptionsMaxNum"))
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_TIMES_LIMIT;
        // Nothing is recorded before the award is given, so a failure costs the player neither the
        // activity nor a use.
        if (!Awards.TryGive(player, row.Items))
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_FAIL;
        player.Set(ObjPropDefine.PropRedemptionsNum, used + 1);
        player.Set(ObjPropDefine.PropRedemptionsFlags, flags & ~bit);
        return ERedemptionsResult.E_REDEMPTIONS_RESULT_SUCCEED;
    }
}
