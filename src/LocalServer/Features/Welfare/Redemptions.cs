using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>What somebody has missed yesterday can be got back in part, a few times a day.</summary>
public sealed class Redemptions : IFeature
{
    private const int Bits = 64;
    private const int Get = 1;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropRedemptionsFlags, 0L);
            player.Set(ObjPropDefine.PropRedemptionsNum, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_COMPENSATE_REWARD, static (player, request) =>
        {
            if (request.Int() == Get)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_COMPENSATE_REWARD, Get, GiveBack(player, request.Int()));
        });
    }

    /// <summary>Another day begins.</summary>
    /// <param name="missed">Whether yesterday was lost for an activity that the player may do.</param>
    internal static void Settle(Player player, Func<int, bool> missed)
    {
        player.Set(ObjPropDefine.PropRedemptionsFlags, player.World.Tables.Get<RedemptionsData>().GetAll()
            .Where(row => missed(row.Type)).Aggregate(0L, static (bits, row) => bits | 1L << (row.Type % Bits)));
        player.Set(ObjPropDefine.PropRedemptionsNum, 0);
    }

    private static ERedemptionsResult GiveBack(Player player, int type)
    {
        long flags = player.Get(ObjPropDefine.PropRedemptionsFlags, 0L), bit = 1L << (type % Bits);
        int used = player.Get(ObjPropDefine.PropRedemptionsNum, 0);
        if (player.World.Tables.Get<RedemptionsData>().Find(type) is not { } row || (flags & bit) == 0)
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_NOT_FOUND;
        if (used >= player.World.Constant("RedemptionsMaxNum"))
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_TIMES_LIMIT;
        if (!Awards.TryGive(player, row.Items))
            return ERedemptionsResult.E_REDEMPTIONS_RESULT_FAIL;
        player.Set(ObjPropDefine.PropRedemptionsNum, used + 1);
        player.Set(ObjPropDefine.PropRedemptionsFlags, flags & ~bit);
        return ERedemptionsResult.E_REDEMPTIONS_RESULT_SUCCEED;
    }
}
