using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Friends;

/// <summary>All about other people.</summary>
[RedDot(typeof(MailRedPointTipper), 0)]
public sealed class FriendRedPointTipper() : RPTTreeNode(Kind.FriendRedPointTipper, FuncType.Friends);

/// <summary>The player's friends.</summary>
[RedDot(typeof(FriendRedPointTipper), 0)]
public sealed class FriendTabRedPointTipper() : RPTTreeNode(Kind.FriendTabRedPointTipper, FuncType.Friends);

/// <summary>Somebody wants to be the player's friend.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 0)]
public sealed class FriendRequestRedPointTipper() : RPTTreeNode(Kind.FriendRequestPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role) => Follow(role.Get<Friendships>().applyRecord.FriendApplyRecordChange);

    protected override bool HasWork(CRoleObject role) => role.Get<Friendships>().applyRecord.GetAllData().Count > 0;
}

/// <summary>Gifts have come that the player hasn't looked at.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 1)]
public sealed class FriendGiftPointTipper() : RPTTreeNode(Kind.FriendGiftRedPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role) => Follow(role.Get<Gifts>().News);

    protected override bool HasWork(CRoleObject role) => role.Get<Gifts>().HasNews;
}

/// <summary>The day's award for the dearest friend waits.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 2)]
public sealed class FriendIntimacyRedPointTipper() : RPTTreeNode(Kind.FriendIntimacyRedPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Get<Friendships>().friendRecord.Changed, static news => news.Mode is RecordMode.ADD or RecordMode.REMOVE);
        Follow(role.Changes(ObjPropDefine.DailyIntimacyAward));
    }

    protected override bool HasWork(CRoleObject role) =>
        role.Get<Friendships>().friendRecord.GetFriendCount() > 0 && role.IntOf(ObjPropDefine.DailyIntimacyAward, -1) != 1;
}

/// <summary>The player can congratulate somebody, or has been congratulated.</summary>
[RedDot(typeof(FriendTabRedPointTipper), 3)]
public sealed class FriendBlessRedPointTipper() : RPTTreeNode(Kind.FriendBlessRedPointTipper, FuncType.Friends)
{
    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Get<Gifts>().sendBlessingRecordData.Changed);
        Follow(role.Get<Gifts>().getbeBlessingRecordData.Changed);
        Follow(role.Changes(ObjPropDefine.SendBlessingTimes));
        Follow(role.Changes(ObjPropDefine.GetBlessingTimes));
    }

    protected override bool HasWork(CRoleObject role) => role.Get<Gifts>().CanBless || role.Get<Gifts>().CanTakeBlessing;
}
