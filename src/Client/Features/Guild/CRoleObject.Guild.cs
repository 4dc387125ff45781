using Orrin.Client.Messages;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    public string GuildName => mstrGuildName;

    /// <summary>Whether the role belongs to a guild that players have founded. Those without one count as their camp's.</summary>
    public bool IsJionGuild() => GuildName.Length > 0 && GuildName != GameConfigManager.GetStrVal($"GuildNameNation{Nation}");

    private void InitGuild()
    {
        Unbuilt.Here();
        MessageHandler.OnLogicQueryGuildInfo();
        MessageHandler.OnLogicRequestGuildSkills();
    }

    private void ClearGuild() => Unbuilt.Here();
}
