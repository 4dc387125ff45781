/*
 * Gives the pools of PoolManagerUtils their string keys, so that creating, taking and giving back
 * agree on one name. A key for node copies serves twice: it names the SpawnPool in the current
 * world and the template inside that pool. The same string selects the limits in s_poolLimits; a
 * key without an entry there gets limit 0 and cull threshold 9. Pools of plain objects are looked
 * up in the separate dictionary s_pools.
 */
namespace Orrin.Client.Resources;

public static partial class PoolManagerUtils
{
    /// <summary>
    /// Values must stay distinct: a second template under an existing key is ignored, so two equal
    /// keys would share the first one's copies. With nameof, renaming a constant also changes its
    /// string.
    /// </summary>
    public static class PoolKey
    {
        /// <summary>
        /// Created by InitObjectPools with destory false, so ResetPools leaves this pool in place.
        /// </summary>
        public const string Object_PromptType = nameof(Object_PromptType);
        public const string Prefab_HeadInfoName = nameof(Prefab_HeadInfoName);
        public const string Prefab_HeadMonsterName = nameof(Prefab_HeadMonsterName);
        public const string Prefab_HeadNpcName = nameof(Prefab_HeadNpcName);
        public const string Prefab_HeadInfoItemName = nameof(Prefab_HeadInfoItemName);
        public const string Prefab_HeadInfoHurt = nameof(Prefab_HeadInfoHurt);
        public const string Prefab_HeadInfoHurt_Self = nameof(Prefab_HeadInfoHurt_Self);
        /// <summary>
        /// Has no entry in s_poolLimits, so it gets (0, 9) rather than the (150, 20) of the other
        /// hurt keys.
        /// </summary>
        public const string Prefab_HeadInfoHurt_XiaShu = nameof(Prefab_HeadInfoHurt_XiaShu);
        public const string Prefab_HeadInfoHurt_VA = nameof(Prefab_HeadInfoHurt_VA);
        public const string Prefab_HeadInfoHurt_VA_Self = nameof(Prefab_HeadInfoHurt_VA_Self);
        public const string Prefab_HeadInfoHurt_ADD = nameof(Prefab_HeadInfoHurt_ADD);
        public const string Prefab_HeadInfoHurt_ADD_Self = nameof(Prefab_HeadInfoHurt_ADD_Self);
        public const string Prefab_HeadInfoHurt_Miss = nameof(Prefab_HeadInfoHurt_Miss);
        public const string Prefab_HeadInfoHurt_Miss_Self = nameof(Prefab_HeadInfoHurt_Miss_Self);
        public const string Prefab_NormalItem = nameof(Prefab_NormalItem);
        public const string Prefab_LeftChatItemU = nameof(Prefab_LeftChatItemU);
        public const string Prefab_RightChatItemU = nameof(Prefab_RightChatItemU);
        public const string Prefab_SystemTextFlow = nameof(Prefab_SystemTextFlow);
        public const string Prefab_SystemTextProp = nameof(Prefab_SystemTextProp);
        public const string Prefab_SystemTextTip = nameof(Prefab_SystemTextTip);
        public const string Prefab_SystemTextBarrage = nameof(Prefab_SystemTextBarrage);
        public const string Prefab_SystemTextBroad = nameof(Prefab_SystemTextBroad);
        public const string Prefab_SystemTextFunc = nameof(Prefab_SystemTextFunc);
        public const string Prefab_CommenTeamItem = nameof(Prefab_CommenTeamItem);
        public const string Prefab_MapRoute = nameof(Prefab_MapRoute);
        public const string Prefab_BuffItem = nameof(Prefab_BuffItem);
        public const string Prefab_BuffPrefab = nameof(Prefab_BuffPrefab);
        public const string Prefab_FashionItem = nameof(Prefab_FashionItem);
        public const string Prefab_AreaGrounpItem = nameof(Prefab_AreaGrounpItem);
        public const string Prefab_ServerItem = nameof(Prefab_ServerItem);
        public const string Prefab_TeamDps = nameof(Prefab_TeamDps);
        public const string Prefab_LatestTalkItem = nameof(Prefab_LatestTalkItem);
        public const string Prefab_MyFriendTalkItem = nameof(Prefab_MyFriendTalkItem);
        /// <summary>
        /// The string differs from the constant's name, so a search for the pool at run time must
        /// use Prefab_MapPoint.
        /// </summary>
        public const string Prefab_MiniMapPointItem = "Prefab_MapPoint";
        public const string Prefab_MapPanelMarkPoint = nameof(Prefab_MapPanelMarkPoint);
        public const string Prefab_MapPanelHillBtn = nameof(Prefab_MapPanelHillBtn);
        public const string Prefab_MapPanelSpecialPoint = nameof(Prefab_MapPanelSpecialPoint);
        public const string Prefab_ScenePKItem = nameof(Prefab_ScenePKItem);
    }
}
