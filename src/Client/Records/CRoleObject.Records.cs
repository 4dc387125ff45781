using Orrin.Client.Features.Money;
using Orrin.Client.Features.Partners;
using Orrin.Client.Records;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Role;

// The player's record tables, and who mirrors them.
public partial class CRoleObject
{
    public readonly MarkAppearanceRecordData markAppearanceRecordData = new();
    public readonly RevengePlayerRecordData revengeRecordData = new();
    public readonly MysticalBookActiveRecordData mysticalBookActiveData = new();
    public readonly EventBuffRecordData eventBuffData = new();
    public readonly SpyActiveRewardRecordData spyActiveRewardRecordData = new();
    public readonly EquipRecordData equipRecordData = new();
    public readonly PartnerBondRecordData partnerBondRecordData = new();
    public readonly PartnerHelpRecordData partnerHelpRecordData = new();
    public readonly CloneSceneRecordData cloneSceneRecordData = new();
    public readonly DailyActivityRecordData activityRecordData = new();
    public readonly JailPunishRecordData jailPunishRecrod = new();
    public readonly ActivityDegreeRecordData activityDegreeRecordData = new();
    public readonly DynamicActivityRecordData dynamicActivityRecordData = new();
    public readonly TeamMemberRecord teamMemberRecordData = new();
    public readonly GroupEscortTeamMemberRecord groupEscortTeamMemberRecordData = new();
    public readonly AchivementRecordData achivementRecordData = new();
    public readonly TitleRecordData titleRecordData = new();
    public readonly AchivementTypeRecordData achivementTypeRecordData = new();
    public readonly TeamNearByRecord teamNearByRecordData = new();
    public readonly TeamRequestRecordData teamRequestRecordData = new();
    public readonly PartnerRecordDate partnerRecordDate = new();
    public readonly PayRecordData payRecordData = new();
    public readonly SecretDailyDropRecordData secretDailyDropRecordData = new();
    public readonly UseMeridianItemRecordData useMeridianItem = new();
    public readonly TowerRecordData towerRecordData = new();
    public readonly TowerPassRecordData towerPassRecordData = new();
    public readonly PartnerArrayRecordData partnerArrayRecordData = new();
    public readonly KillMonsterNumRecordData killMonsterNumRecordData = new();
    public readonly CGRecordData sceneCgData = new();
    public readonly MysticalBookBaptiseRecordData mysticalBookBaptiseData = new();
    public readonly MysticalBookBaptiseResultRecordData mysticalBookResultBaptiseData = new();
    public readonly MysticalBookRecordData mysticalBookRecordData = new();
    public readonly SevenDayRecordData sevenDayRecordData = new();
    public readonly TeamSecretTimesRecord teamSecretTimesRecord = new();
    public readonly NearbyRecomRecordData nearbyRecomRecordData = new();
    public readonly ScenePKModeRecordData scenePkModeRecordData = new();
    public readonly SendBlessingRecordData sendBlessingRecordData = new();
    public readonly GetBlessingRecordData getbeBlessingRecordData = new();
    public readonly AsuraFightRecordData asuraFightRecordData = new();
    public readonly DcDropData dcDropRecordData = new();
    public readonly DropLimitData dropLimitRecordData = new();
    public readonly OpActivityCompleteRecordData opActivityCompleteRecordData = new();
    public readonly OpActivityDoingRecordData opActivityDoingRecordData = new();
    public readonly TopTeacherRecordData onTopTeacherRecordData = new();
    public readonly MeleeRecordData meleeRecordData = new();
    public readonly IntimacyOfferOffLineRecordData intimacyOfferOffLineRecordData = new();
    public readonly LevelGiftRecordData levelGiftRecordData = new();
    public readonly TeamSecretClearRecord teamSecretClearRecord = new();
    public readonly RefineApplyRecordData refineApplyRecordData = new();
    public readonly RecastRecordData recastRecordData = new();
    public readonly FashionRecordData fashionRecordData = new();
    public readonly FashionUnLockRecordData fashionUnLockRecordData = new();
    public readonly EnemyRecordData enemyRecord = new();
    public readonly FriendRecordData friendRecord = new();
    public readonly FriendApplyRecordData applyRecord = new();
    public readonly FriendBaseRecordData friendRecommendRecord = new(DataViewRecordNameDefine.FriendRecommendRecordId);
    public readonly FriendBaseRecordData nearRecommendRecord = new(DataViewRecordNameDefine.NearbyRecommendRecordId);
    public readonly GiftHistoryRecordData receiveGiftHistory = new(DataViewRecordNameDefine.ReceiveGift);
    public readonly GiftHistoryRecordData sendGiftHistory = new(DataViewRecordNameDefine.SendGift);
    public readonly BlackListRecordData blackListRecord = new();
    public readonly MasterApprenticeReccord masterApprenticeReccord = new();
    public readonly MasterApprenticeFightReccord masterApprenticeFightReccord = new();
    public readonly GuildMutualRecordData guildMutualRecordData = new();
    public readonly TakeRedPacketRecord takeRedPacketRecord = new();
    public readonly CommerceRecordData commerceRecordData = new();
    public readonly SnatchTreasureRecordData SnatchTreasureData = new();
    public readonly WantedTrackRecordData wantedTrackRecordData = new();

    private readonly Dictionary<string, LiveList<IRecordListener>> m_dictTableListeners = [];

    /// <summary>The mirrors of all tables that every role has, in the order in which they hear of a change.</summary>
    public IReadOnlyList<IRecordView> RecordViews => Views;

    private List<IRecordView> Views => field ??=
    [
        jailPunishRecrod, teamSecretTimesRecord, mysticalBookRecordData, sevenDayRecordData, mysticalBookActiveData,
        mysticalBookBaptiseData, mysticalBookResultBaptiseData, eventBuffData, killMonsterNumRecordData,
        towerPassRecordData, towerRecordData, useMeridianItem, teamRequestRecordData, teamNearByRecordData, teamMemberRecordData,
        groupEscortTeamMemberRecordData, achivementRecordData, titleRecordData, achivementTypeRecordData,
        dynamicActivityRecordData, activityDegreeRecordData, activityRecordData,
        enemyRecord, wantedTrackRecordData, spyActiveRewardRecordData,
        refineApplyRecordData, recastRecordData, equipRecordData, partnerBondRecordData,
        partnerHelpRecordData, cloneSceneRecordData, applyRecord, friendRecord, friendRecommendRecord, nearRecommendRecord,
        receiveGiftHistory, sendGiftHistory, blackListRecord, masterApprenticeReccord,
        masterApprenticeFightReccord, partnerRecordDate, payRecordData, secretDailyDropRecordData, takeRedPacketRecord,
        commerceRecordData, guildMutualRecordData, partnerArrayRecordData, fashionRecordData,
        fashionUnLockRecordData, sceneCgData, SnatchTreasureData, revengeRecordData,
        markAppearanceRecordData, nearbyRecomRecordData, scenePkModeRecordData, sendBlessingRecordData, asuraFightRecordData,
        getbeBlessingRecordData, dcDropRecordData, dropLimitRecordData, onTopTeacherRecordData,
        meleeRecordData, intimacyOfferOffLineRecordData, levelGiftRecordData,
        teamSecretClearRecord,
    ];

    /// <summary>The mirrors of the player's containers that belong to no feature of their own.</summary>
    private static DataViewListener[] ContainerViews =>
    [
        Instance.Get<MarkDataView>()!, Instance.Get<PartnerDataView>()!,
        Instance.Get<RoleEquipDataView>()!, Instance.Get<PartnerSkillDataView>()!,
        Instance.Get<MeridianDataView>()!,
    ];

    /// <summary>Lets a view mirror its table until the role leaves.</summary>
    internal void AddView(IRecordView view)
    {
        Views.Add(view);
        RegistTableListener(view.TableName, view);
    }

    /// <summary>Lets a listener hear of a table from now on. Registered twice, it hears everything twice.</summary>
    public void RegistTableListener(string strTableName, IRecordListener listener)
    {
        if (!m_dictTableListeners.TryGetValue(strTableName, out LiveList<IRecordListener>? listeners))
            m_dictTableListeners.Add(strTableName, listeners = new LiveList<IRecordListener>());
        listeners.Add(listener);
        if (mDataObject?.GetTable(strTableName)?.GetRowCount() > 0)
            LogSystem.LogWarning($"Rows of {strTableName} came before their view, which goes without them");
    }

    public void UnRegistTableListener(string strTableName, IRecordListener listener)
    {
        if (!m_dictTableListeners.TryGetValue(strTableName, out LiveList<IRecordListener>? listeners))
            return;
        listener.OnUnRegist();
        listeners.Remove(listener);
    }

    public override void OnTableNewRow(IGameObject obj, GameTable table, int nRow)
        => Tell(table, (table, nRow), static (listener, news) => listener.OnRecordNewRow(news.table, news.nRow));

    public override void OnTableRemovRow(IGameObject obj, GameTable table, int nRow)
        => Tell(table, (table, nRow), static (listener, news) => listener.OnRecordRemovRow(news.table, news.nRow));

    public override void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol)
        => Tell(table, (table, nRow, nCol), static (listener, news) => listener.OnRecordValueChanged(news.table, news.nRow, news.nCol));

    public override void OnTableClear(IGameObject obj, GameTable table)
        => Tell(table, table, static (listener, cleared) => listener.OnRecordClear(cleared));

    private void Tell<TNews>(GameTable table, TNews news, Action<IRecordListener, TNews> tell)
        => m_dictTableListeners.GetValueOrDefault(table.GetName())?.Tell(news, tell);
}
