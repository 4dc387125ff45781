using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>Writes into the log of a guild what its members have achieved.</summary>
internal sealed class GuildNews : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnChanged(ObjPropDefine.PropLevel,
            static player => LogEvent(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_PLAYER_LV_UP, player.Level));
        features.OnItemGained(static (player, id, _) =>
        {
            if (Bag.FindRow(player, id) is EquipItemInfo { iColorLevel: >= (int)ItemQuality.Orange })
                LogEvent(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_GET_EQUIPMENT, EquipClientData.WithoutQuality(id));
        });
    }

    /// <param name="value">The level, the id of a piece of equipment, or the key of a text.</param>
    public static void LogEvent(Player member, GuildLogMemberEventType type, object value) =>
        GuildBook.Of(member)?.AddLogEntry(member.World.UnixTime, GuildLogType.GUILD_LOG_MEMBER_EVENT, type, member.Name, value);
}
