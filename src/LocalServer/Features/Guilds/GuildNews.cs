using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>What members achieve stands in the log of their guild.</summary>
internal sealed class GuildNews : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnChange(ObjPropDefine.PropLevel,
            static player => Tell(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_PLAYER_LV_UP, player.Level));
        features.OnGain(static (player, id, _) =>
        {
            if (Bag.Row(player, id) is EquipItemInfo { iColorLevel: >= (int)ItemQuality.Orange })
                Tell(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_GET_EQUIPMENT, EquipClientData.WithoutQuality(id));
        });
    }

    /// <param name="what">A number, or the key of a text.</param>
    public static void Tell(Player member, GuildLogMemberEventType news, object what) =>
        GuildBook.Of(member)?.Note(member.World.Seconds, GuildLogType.GUILD_LOG_MEMBER_EVENT, news, member.Name, what);
}
