using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

public sealed partial class TeamPanel
{
    /// <summary>The kind of a team message, which is its first value.</summary>
    public enum SubMessageId
    {
        CreateTeam = 1,
        KickOffMember = 2,
        DestoryTeam = 3,
        LeaveTeam = 4,
        ChangeLeader = 5,
        NearbyTeam = 6,
        RefreshTeamMemberPos = 7,
        RemoveApplyList = 8,
        RequestApplyList = 9,
        SetTeamIsOpen = 10,
        CLIENT_CUSTOMMSG_TEAM_REFRESH = 11,
        CLIENT_CUSTOMMSG_TEAM_SET_AUTO_JOIN = 12,
        CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO = 13,
        CLIENT_CUSTOMMSG_TEAM_SET_TEAM_OBJECT_ID = 14,
        CLIENT_CUSTOMMSG_TEAM_SET_TEAM_LIMIT_LEVEL = 15,
        CLIENT_CUSTOMMSG_TEAM_ENTRY_SECRET_SCENE = 16,
        CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH = 17,
        CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST = 18,
        CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO = 19,
        CLIENT_CUSTOMMSG_TEAM_TRANSFER_CAPTAIN_SITE = 20,
        CLIENT_CUSTOMMSG_TEAM_JOIN_TEAM_RESULT = 21,
        CLIENT_CUSTOMMSG_TEAM_REQ_ADD_TEAM = 22,
        CLIENT_CUSTOMMSG_TEAM_CONVENE = 23,
        CLIENT_CUSTOMMSG_TEAM_FULL = 24,
        CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW = 25,
        CLIENT_CUSTOMMSG_TEAM_REQUEST_RECOMMAND_LIST = 26,
    }

    /// <summary>Activities of teams. Their names are text keys.</summary>
    public enum TeamType
    {
        TeamNone = 0,
        TeamSecret = 1,
        TeamEscort = 2,
        TeamWorldBoss = 3,
        TeamCamp = 4,
        TeamWanted = 5,
        TeamBorder = 6,
        TeamGuild = 7,
        TeamBianstone = 8,
        TeamPartner = 9,
        TeamMarker = 10,
        TeamElite = 11,
    }

    public enum RequestType
    {
        /// <summary>The sender asks to join the receiver's team.</summary>
        JoinTeam = 1,

        /// <summary>The sender invites the receiver.</summary>
        InviteTeam = 2,
    }

    /// <summary>Invites a player into the team. Without a team, the server creates one when the invitation is accepted.</summary>
    public static void InviteFriendCreateTeam(string name) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, RequestType.InviteTeam, WideStr.Make(name));

    /// <summary>Asks a team's leader to let the player join.</summary>
    public static void AskToJoin(string leader) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, RequestType.JoinTeam, WideStr.Make(leader));
}
