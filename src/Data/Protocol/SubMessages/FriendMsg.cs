/*
 * Numbers the requests from 1 to 18 without 9 and 10. The explicit values matter: without its "=
 * 11", CH_AddEnemy would become 9 and the following members would have to be checked too.
 */
namespace Orrin.Data.Protocol;

/// <summary>Client messages about other players.</summary>
public enum FriendMsg
{
    CH_AddFriend = 1,
    CH_ConfirmAddFriend = 2,
    CH_DelFriend = 3,
    CH_ShowFriendInfo = 4,
    CH_AddBlackList = 5,
    CH_DelBlackList = 6,
    CH_FriendIgnore = 7,
    CH_FriendGetCm = 8,
    CH_AddEnemy = 11,
    CH_DelEnemy = 12,
    CH_DelAllEnemy = 13,
    CH_FriendNearby = 14,
    CH_PARTNER_REQUEST_DELETE = 15,
    CS_PARTNER_REQUEST_DRINK = 16,
    CH_SendGift = 17,
    CH_OneKeyConfirmAddFriend = 18,
}
