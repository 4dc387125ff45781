/*
 * Shows the button while requests wait and the friends function is open, and checks again whenever
 * either changes.
 */
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The main window's button for friend requests.</summary>
public sealed class FriendRequestButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role)
    {
        var requests = role.Get<Friendships>().applyRecord;
        requests.FriendApplyRecordChange.Add(this, _ => Show());
        role.Get<Functions>().Changed.Add(this, _ => Show());
        // Requests may have been loaded before the listeners were added, so the first check is
        // made here.
        Show();

        void Show() =>
            Need("FriendRequest").Active =
                requests.GetAllData().Count > 0 && role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false);
    }
}
