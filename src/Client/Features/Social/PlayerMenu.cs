/*
 * Decides which actions the menu about a player offers, and opens it. Both Show methods pass their
 * entries to a SystemBtnList. ForPlayer needs only a name, while ForGroups needs the player's
 * queried data for its team and guild rules. An entry joins a text key to an action that runs when
 * it is picked. Both methods are iterators, so their conditions are checked while the entries are
 * being enumerated, not at the call.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Social;

/// <summary>The entries of the menu about a player.</summary>
public static class PlayerMenu
{
    /// <summary>Opens the menu about the author of a chat line.</summary>
    public static void Show(ChatInfo line)
    {
        // A chat line has only a model id, from which sex and job are looked up. Both are 0 if the
        // template is not found.
        RoleInfoTpl? looks = TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId);
        var speaker = new Information(line.name, line.Level, line.guildName, looks?.Sex ?? 0, looks?.Job ?? 0);
        // The author of a cross line can only be blocked, and by a request of its own.
        List<SystemBtnItem> buttons = line.type == ChatType.Cross
            ? [Of("FriendPanel_Title_BlackList", () => BlockForeigner(line))]
            : [.. ForPlayer(line.name)];
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(buttons, speaker));
    }

    /// <summary>Opens the menu about a player in a list.</summary>
    public static void Show(Information person) =>
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show([.. ForPlayer(person.Name)], person));

    /// <summary>The entries that don't concern teams or guilds.</summary>
    public static IEnumerable<SystemBtnItem> ForPlayer(string name)
    {
        yield return Of("GuildInfoPanel_MemberSee", () => ThirdRolePanel.Show(name));
        yield return Of("GuildInfoPanel_MemberChat", () => ChatModule.OpenChatForPrivate(name));
        // Looking at a player and chatting come before this check, so they are offered even
        // without a role or the friends function.
        if (ObjectManager.mRole is not { } role || !role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false))
            yield break;
        yield return Of("FriendPanel_Title_BlackList", () => role.Get<Friendships>().AddBlackList(name));
        if (!role.Get<Friendships>().IsInFriendList(name))
            yield return Of("FriendPanel_Title_AddFriend", () => role.Get<Friendships>().AddFriend(name));
    }

    /// <summary>The entries about teams and guilds.</summary>
    public static IEnumerable<SystemBtnItem> ForGroups(PlayerQueryInfo player)
    {
        if (ObjectManager.mRole is not { } role)
            yield break;
        string name = player.Name;
        if (role.Get<Functions>().CheckFuncActivity(FuncType.Team, false))
        {
            // A player without a team can be invited. One with a team can be asked only if he is
            // its captain and the role has no team; otherwise there is no team entry.
            if (player.GetInt32("TeamID") == 0)
                yield return Of("TeamPanel_BtnInvite", () => TeamPanel.InviteFriendCreateTeam(name));
            else if (player.GetString("TeamCaptain") == name && role.teamID == 0)
                yield return Of("TeamPanel_BtnApply", () => TeamPanel.AskToJoin(name));
        }

        // Guild entries need the guild function and a player of the role's own nation.
        if (!role.Get<Functions>().CheckFuncActivity(FuncType.Guild, false) || player.GetInt32("Nation") != role.Nation)
            yield break;
        string guild = player.GetString("GuildName");
        bool hasGuild = GuildLife.IsJoinGuild(player.GetInt32("Nation"), guild);
        // The two entries exclude each other: a master or vice master in a guild invites a player
        // without one, and a role without a guild applies to a master or vice master.
        if (IsMaster(role.miGuildPosition) && role.IsJionGuild() && !hasGuild)
            yield return Of("SytemBtnList_Invite", () => GuildLife.OnLogicInviteGuild(name));
        if (hasGuild && IsMaster(player.GetInt32("GuildPosition", -1)) && !role.IsJionGuild())
            yield return Of("SytemBtnList_Apply", () => GuildLife.OnLogicApplyGuildByName(guild));
    }

    private static bool IsMaster(int position) => position is (int)GuildPosition.MASTER or (int)GuildPosition.VICE_MASTER;

    /// <summary>
    /// Sends the id, nation, sex and job from the chat line along with the name, whereas
    /// AddBlackList is given the name alone.
    /// </summary>
    private static void BlockForeigner(ChatInfo line) => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddBlackList, WideStr.Make(line.name),
        line.uid, line.nation, line.sex, line.job);
}
