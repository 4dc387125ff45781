/*
 * Decides when the red dots about friends are lit. The RedDot attributes hang the dots for
 * requests, gifts, intimacy and blessings under the friends tab, which itself hangs under the node
 * for all friend matters. In each of these four, SetListeners names the events that cause a new
 * check and ShouldShow gives the answer from the role's current data. Whatever ShouldShow reads
 * therefore needs a listener, or the dot goes stale.
 */
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Friends;

/// <summary>The parent of the dots about friends, masters and apprentices.</summary>
[RedDot(typeof(MailRedPointTipper), 0)]
public sealed class FriendRedPointTipper() : RPTTreeNode(Kind.FriendRedPointTipper, FuncType.Friends);

/// <summary>The parent of the dots about friends.</summary>
[RedDot(typeof(FriendRedPointTipper), 0)]
public sealed class FriendTabRedPointTipper() : RPTTreeNode(Kind.FriendTabRedPointTipper, FuncType.Friends);

/// <summary>There are friend requests.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 0)]
public sealed class FriendRequestRedPointTipper() : RPTTreeNode(Kind.FriendRequestPointTipper, FuncType.Friends)
{
    /// <summary>
    /// This is raised when a request is added, removed or changed and when the table is cleared, so
    /// the dot also goes out with the last request.
    /// </summary>
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Friendships>().applyRecord.FriendApplyRecordChange);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Friendships>().applyRecord.GetAllData().Count > 0;
}

/// <summary>There are gifts that the player hasn't seen.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 1)]
public sealed class FriendGiftPointTipper() : RPTTreeNode(Kind.FriendGiftRedPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Gifts>().UnseenChanged);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Gifts>().HasUnseenGifts;
}

/// <summary>The daily award for the closest friend hasn't been taken yet.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 2)]
public sealed class FriendIntimacyRedPointTipper() : RPTTreeNode(Kind.FriendIntimacyRedPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role)
    {
        // The check needs just the number of friends, so changes within a friend's row, such as
        // going online, are filtered out.
        UpdateOn(role.Get<Friendships>().friendRecord.Changed, static news => news.Mode is RecordMode.ADD or RecordMode.REMOVE);
        UpdateOn(role.Changes(ObjPropDefine.DailyIntimacyAward));
    }

    /// <summary>
    /// Without friends there is no dot. With at least one, a value of 1 means the award is taken
    /// and hides the dot; 0 or the fallback of -1 shows it.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Friendships>().friendRecord.GetFriendCount() > 0 && role.IntOf(ObjPropDefine.DailyIntimacyAward, -1) != 1;
}

/// <summary>The player can send or take a blessing.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 3)]
public sealed class FriendBlessRedPointTipper() : RPTTreeNode(Kind.FriendBlessRedPointTipper, FuncType.Friends)
{
    /// <summary>
    /// Sending and taking a blessing each depend on a record and on a counter, so all four are
    /// watched.
    /// </summary>
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Gifts>().sendBlessingRecordData.Changed);
        UpdateOn(role.Get<Gifts>().getbeBlessingRecordData.Changed);
        UpdateOn(role.Changes(ObjPropDefine.SendBlessingTimes));
        UpdateOn(role.Changes(ObjPropDefine.GetBlessingTimes));
    }

    protected override bool ShouldShow(CRoleObject role) => role.Get<Gifts>().CanBless || role.Get<Gifts>().CanTakeBlessing;
}
