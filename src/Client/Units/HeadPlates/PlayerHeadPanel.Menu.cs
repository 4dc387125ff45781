/*
 * Passes the name that a button carries to the chat, team, friend, challenge or wanted features.
 * The handlers all go through With, so a click without a usable name does nothing.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Team;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Wanted;

namespace Orrin.Client.Units;

/// <summary>What can be done with another player, for a layout that has buttons for it. Each takes his name.</summary>
public sealed partial class PlayerHeadPanel
{
    /// <summary>Opens the challenge for one name.</summary>
    private const int ByName = 1;

    public void OnClickLookRoleBtn(object? data) => With(data, ThirdRolePanel.Show);

    public void OnClickChatRoleBtn(object? data) => With(data, ChatModule.OpenChatForPrivate);

    public void OnClickGetTeamBtn(object? data) => With(data, TeamPanel.InviteFriendCreateTeam);

    /// <summary>
    /// Without a role there is no friend list, and the click has no effect.
    /// </summary>
    public void OnClickBlackListBtn(object? data) => With(data, name => ObjectManager.mRole?.Get<Friendships>().AddBlackList(name));

    public void OnClickAddFriendBtn(object? data) => With(data, name => ObjectManager.mRole?.Get<Friendships>().AddFriend(name));

    public void OnClickEnemyChallengeBtn(object? data) => With(data, name => UIManager.CreatePanel<EnemyChallengePanel>(true, ByName, name));

    public void OnClickPublishWantedBtn(object? data) => With(data, name =>
    {
        // The window has to be created first, since the next call hands it the enemy's record,
        // which is null while there is no role.
        UIManager.CreatePanel<WantedPublishPanel>();
        UIManager.CallPanelFunc<WantedPublishPanel>((window, _) => ((WantedPublishPanel)window).SeleceCallbeck(ObjectManager.mRole?.Get<Friendships>().enemyRecord.GetEnemyData(name)));
    });

    /// <summary>
    /// Button data is untyped: null, an empty string or another type is ignored without an error.
    /// </summary>
    private static void With(object? data, Action<string> action)
    {
        if (data is string { Length: > 0 } name)
            action(name);
    }
}
