using Orrin.Client.Messages;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    public string GuildName => mstrGuildName;

    private void InitGuild()
    {
        Unbuilt.Here();
        MessageHandler.OnLogicQueryGuildInfo();
        MessageHandler.OnLogicRequestGuildSkills();
    }

    private void ClearGuild() => Unbuilt.Here();
}
