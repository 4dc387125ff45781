using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>The world is as far as its best player. Who is some levels behind gains more experience, up to an amount each day.</summary>
internal sealed class WorldLevels : IFeature
{
    private const int MostPerLevel = 500;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Set(ObjPropDefine.WorldLevelAddExp, 0));
        features.OnEntering(SetMost);
        features.OnChanged(ObjPropDefine.PropLevel, SetMost);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, WorldLevelC2SMsg.WLM_C2S_QUERY_ADD_EXP_DATA,
            static (player, _) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL,
                WorldLevelS2CMsg.WLM_S2C_REV_ADD_EXP_DATA, LevelOf(player.World)));
    }

    /// <summary>What comes on top of some experience; it counts as given.</summary>
    public static long Extra(Player player, long experience)
    {
        if (player.Level < player.World.Constant("WorldLevelOpen")
            || player.World.Tables.Get<WorldLevelExpRateData>().GetRateData(LevelOf(player.World) - player.Level) is not { } rate)
            return 0;
        int given = player.Get(ObjPropDefine.WorldLevelAddExp, 0);
        int extra = (int)Math.Max(0, Math.Min(experience * rate.AddExpRate, player.Get(ObjPropDefine.WorldLevelTotalExp, 0) - given));
        player.Set(ObjPropDefine.WorldLevelAddExp, given + extra);
        return extra;
    }

    /// <summary>That of the best, as the rankings show it: travellers count, and whoever is away.</summary>
    public static int LevelOf(GameWorld world) => world.Roles.Max(static one => one.Level);

    private static void SetMost(Player player) => player.Set(ObjPropDefine.WorldLevelTotalExp, MostPerLevel * player.Level);
}
