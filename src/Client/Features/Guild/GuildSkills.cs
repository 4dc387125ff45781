using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>What the academy of the player's guild teaches. How much of it he has learned is among his passive skills.</summary>
public sealed class GuildSkills : RoleFeature
{
    /// <summary>The skills by their ids.</summary>
    public readonly OrderedDictionary<int, GuildSkillUnit> dicGuildSkills = [];

    /// <summary>The level of the building that teaches; 0 without one.</summary>
    public int AcademyLevel { get; set; }

    public bool IsMember => Role.TextOf(ObjPropDefine.PropGuildName).Length > 0;

    /// <summary>Tells that the guild has said what it teaches.</summary>
    public Listeners<GuildSkills> guildSkillListCallBack { get; } = new();

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD, MessageDefine.SCGuildMsg.SC_GUILD_SKILL_LIST, SetGuildSkillInfo);

    /// <summary>Learns the next level.</summary>
    public static void OnLogicGuildSkillLevelUp(int skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_SKILL_LEVEL_UP, skill);

    /// <summary>Asks the master to enlarge a building.</summary>
    public static void OnLogicGuildAddPetition(GuildBuildingType building) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_ADD_PETITION, (int)building);

    public bool CheckSkillUnLock(int skill) => AcademyLevel > 0 && TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetTpl(skill)?.UnLockGuildLevel <= AcademyLevel;

    private void SetGuildSkillInfo(MessageValues read)
    {
        dicGuildSkills.Clear();
        while (read.HasMore)
        {
            var skill = new GuildSkillUnit { skillID = read.Int(), skillLevel = read.Int(), skillExp = read.Int(), state = read.Int() };
            dicGuildSkills[skill.skillID] = skill;
        }
        guildSkillListCallBack.Raise(this);
    }
}

/// <summary>A skill that a guild teaches.</summary>
public sealed class GuildSkillUnit
{
    public int skillID;

    /// <summary>Up to this level.</summary>
    public int skillLevel;
    public int skillExp;

    /// <summary>0 can be researched, 1 is being researched, 2 is not researched any more.</summary>
    public int state;
}
