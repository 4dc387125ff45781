/*
 * Gives chat tests a second client in the role's team. TakeAlong runs the whole exchange of
 * invitation and answer, and Await drives both clients until the server's replies show in the
 * team's record. The other client must be connected as "Lan", since the invitation and the change
 * of leader name her.
 */
using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Tests.Role;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Tests;

namespace Orrin.Client.Tests.Chat;

/// <summary>For tests of the chat with several players in one team.</summary>
public abstract class ServedTeam : RoleFixture
{
    protected static TeamMemberRecord Team => Role.Get<Teams>().teamMemberRecordData;

    /// <summary>Invites another player into the team, and lets her accept.</summary>
    /// <param name="leads">Whether she becomes the leader.</param>
    private protected void TakeAlong(GameClient lan, bool leads = false)
    {
        // The answer may only follow the invitation, so the first team message to reach her is
        // awaited.
        int asked = 0;
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM, (_, _, _) => asked++);
        TeamPanel.InviteFriendCreateTeam("Lan");
        Await(lan, () => asked > 0);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER,
            (int)TeamPanel.RequestType.InviteTeam, new WideStr("Wei"), 1);
        Await(lan, static () => Team.GetAllData().Count == 2);
        if (!leads)
            return;
        Ask(TeamPanel.SubMessageId.ChangeLeader, WideStr.Make("Lan"));
        Await(lan, static () => Team.GetTeamLeader()?.memName == "Lan");
    }

    /// <summary>
    /// Her client handles messages when it is updated here. Null leaves just the role's own world
    /// running.
    /// </summary>
    private protected void Await(GameClient? other, Func<bool> condition) => WaitUntil(() =>
    {
        other?.Core.Update();
        World.Step(0.02);
        return condition();
    });

    protected static void Ask(TeamPanel.SubMessageId what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, [(int)what, .. values]);
}
