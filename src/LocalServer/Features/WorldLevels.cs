using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The level of the world is that of its highest role. From a certain level on, players who are far below it gain more experience, up to an
/// amount each day.
/// </summary>
internal sealed class WorldLevels : IFeature
{
    private const int DailyExtraExperiencePerLevel = 500;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Set(ObjPropDefine.WorldLevelAddExp, 0));
        features.OnEntering(SetDailyLimit);
        features.OnChanged(ObjPropDefine.PropLevel, SetDailyLimit);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, WorldLevelC2SMsg.WLM_C2S_QUERY_ADD_EXP_DATA,
            static (player, _) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL,
                WorldLevelS2CMsg.WLM_S2C_REV_ADD_EXP_DATA, LevelOf(player.World)));
    }

    /// <summary>The extra experience for a gain. It is counted for the daily limit.</summary>
    public static long TakeExtra(Player player, long experience)
    {
        if (player.Level < player.World.Constant("WorldLevelOpen")
            || player.World.Tables.Get<WorldLevelExpRateData>().GetRateData(LevelOf(player.World) - player.Level) is not { } rate)
            return 0;
        int given = player.Get(ObjPropDefine.WorldLevelAddExp, 0);
        int extra = (int)Math.Max(0, Math.Min(experience * rate.AddExpRate, player.Get(ObjPropDefine.WorldLevelTotalExp, 0) - given));
        player.Set(ObjPropDefine.WorldLevelAddExp, given + extra);
        return extra;
    }

    /// <summary>The highest level of all roles, including travellers and roles that are offline.</summary>
    public static int LevelOf(GameWorld world) => world.Roles.Max(static role => role.Level);

    private static void SetDailyLimit(Player player) =>
        player.Set(ObjPropDefine.WorldLevelTotalExp, DailyExtraExperiencePerLevel * player.Level);
}
