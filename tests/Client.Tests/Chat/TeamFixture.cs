/*
 * Builds a team from the role and a second client named "Lan", for tests that go on with that
 * team. InviteToTeam waits after each request until its effect is visible, so the team is complete
 * when it returns. StepUntil is the shared loop that keeps both clients running meanwhile.
 */
using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Tests.Role;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Tests;

namespace Orrin.Client.Tests.Chat;

/// <summary>For tests with several players in a team.</summary>
public abstract class TeamFixture : RoleFixture
{
    protected static TeamMemberRecord Team => Role.Get<Teams>().teamMemberRecordData;

    /// <summary>Invites another player, who accepts.</summary>
    private protected void InviteToTeam(GameClient lan, bool becomesLeader = false)
    {
        // An answer counts only after its request, so she waits for the invitation before she
        // accepts.
        int invitations = 0;
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM, (_, _, _) => invitations++);
        TeamPanel.InviteFriendCreateTeam("Lan");
        StepUntil(lan, () => invitations > 0);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER,
            (int)TeamPanel.RequestType.InviteTeam, new WideStr("Wei"), 1);
        StepUntil(lan, static () => Team.GetAllData().Count == 2);
        if (!becomesLeader)
            return;
        SendTeamRequest(TeamPanel.SubMessageId.ChangeLeader, WideStr.Make("Lan"));
        StepUntil(lan, static () => Team.GetTeamLeader()?.memName == "Lan");
    }

    /// <summary>
    /// The second client isn't part of the world and needs its own update per frame. Pass null when
    /// there is none or it was disposed.
    /// </summary>
    private protected void StepUntil(GameClient? client, Func<bool> condition) => WaitUntil(() =>
    {
        client?.Core.Update();
        World.Step(0.02);
        return condition();
    });

    protected static void SendTeamRequest(TeamPanel.SubMessageId message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, [(int)message, .. values]);
}
