using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Shows while somebody asks to be the player's friend.</summary>
public sealed class FriendRequestButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role)
    {
        var asked = role.Get<Friendships>().applyRecord;
        asked.FriendApplyRecordChange.Add(this, _ => Show());
        Show();

        void Show() =>
            Need("FriendRequest").Active = asked.GetAllData().Count > 0 && role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false);
    }
}
