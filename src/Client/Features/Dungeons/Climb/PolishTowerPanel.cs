/*
 * Shows one floor of the tower and starts the fight for the floor the player has reached. OnRole
 * subscribes to the climb records, the daily award and the battle power, draws all of them once
 * and then requests the pass data. ShowBaseInfo fills the floor's texts, awards and monster and
 * stores its recommended power, with which ShowPower colours the player's own. Buttons send
 * requests or open other windows, and the display follows when the listened data changes.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A floor of the tower: its monster, and the awards for the first victory over it.</summary>
public sealed class PolishTowerPanel : PanelLogic
{
    /// <summary>
    /// Kept so that the next model can replace it and OnClose can destroy it.
    /// </summary>
    private ModelUIFactory.UIModelInfo? _uiModel;
    /// <summary>
    /// Kept from the shown floor, so that a change in battle power can recolour the text without
    /// loading the floor again.
    /// </summary>
    private int _recommendedPower;

    /// <summary>The first floor that the player hasn't won, or else the highest one.</summary>
    private static int curTower => Math.Clamp(Climb?.towerRecordData.GetCurFloor() ?? 1, 1, Math.Max(1, Floors?.GetAll().Count() ?? 1));

    /// <summary>
    /// Null while there is no role; readers then fall back to floor 1.
    /// </summary>
    private static Tower? Climb => ObjectManager.mRole?.Get<Tower>();

    private static PolishTowerData? Floors => TemplateManager.GetTemplateData<PolishTowerData>();

    /// <summary>Shows a floor. The button still starts the fight for <see cref="curTower"/>.</summary>
    public void ShowBaseInfo(int floor)
    {
        // A floor above TowerMaxLevel shows the one at that level. Without a role or a row the
        // window stays as it is, and the check for the role is also what the use of Climb further
        // down relies on.
        if (ObjectManager.mRole is null || Floors?.Find(Math.Min(floor, GameConfigManager.GetIntVal("TowerMaxLevel"))) is not { } data)
            return;
        // Must be set before ShowPower, which compares against it.
        _recommendedPower = data.RecommendPower;
        BindTextFormat(Need<Text>("curLevel"), "TowerIndex", data.ID);
        BindText(Need<Text>("monsterName"), TextManager.GetNameString(data.MonsterID), translate: false);
        BindTextFormat(Need<Text>("power"), "TowerRecommendPower", data.RecommendPower);
        ShowPower();
        AwardCells.Show(Need("awardContainer"), Tower.GetAwards(data, TowerRewardTypes.TOWER_REWARD_TYPE_FIRST));
        // A player who has passed all floors can repeat the last one, but already has its first award.
        Need("Finds").Active = Need("awardContainer").Active = data.ID > Climb!.HighestFloor;
        ShowMonster(data.MonsterID);
    }

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        // The floor is worked out at the click, so a victory since the window opened counts. The
        // cool time holds back repeated requests.
        BindButton(Need<Button>("challengeBtn"),
            static () => Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, curTower), coolTime: 2);
        BindButton("awardBtn", static () => UIManager.CreatePanel<TowerPassAwardPanel>());
        BindButton("rankBtn", static () => UIManager.CreatePanel<RankPanel>(static window => window.ShowList("world_tower_rank_list")));
        BindButton("everyDayAwardBtn", static () => Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_DAILY_REWARD));
        BindButton("haveReward", ShowTomorrowsAward);
    }

    protected override Button FindEnterButton() => Need<Button>("challengeBtn");

    protected override void OnRole(CRoleObject role)
    {
        var tower = role.Get<Tower>();
        // A changed record brings the window back to the current floor, even if ShowBaseInfo was
        // showing another.
        tower.towerRecordData.Changed.Add(this, _ => ShowBaseInfo(curTower));
        tower.towerPassRecordData.Changed.Add(this, _ => ShowDot(tower));
        role.Changes(ObjPropDefine.DailyTowerRwd).Add(this, _ => ShowDailyAward(role));
        // Redraws only the power, since the floor itself doesn't depend on it.
        role.Changes(ObjPropDefine.PropBattleAbility).Add(this, _ => ShowPower());
        ShowBaseInfo(curTower);
        ShowDot(tower);
        ShowDailyAward(role);
        // Sent last, when the listeners are in place for whatever the answer changes.
        Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_REQUEST_PASS_DATA);
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("awardContainer"));
        ModelUIFactory.DestroyAndClear(ref _uiModel);
    }

    /// <summary>
    /// Reaching the recommended power is enough for green: with 1,400 recommended, 1,400 is green
    /// and 1,399 red. A missing role counts as 0.
    /// </summary>
    private void ShowPower()
    {
        int power = ObjectManager.mRole?.IntOf(ObjPropDefine.PropBattleAbility, 0) ?? 0;
        string shown = power < _recommendedPower ? LabelTool.RedString($"{power:N0}") : LabelTool.GreenString($"{power:N0}");
        BindTextFormat(Need<Text>("myPower"), "PolishTowerPanel_MyPower", shown);
    }

    private void ShowDot(Tower tower) => Need("awardBtn/RedPoint").Active = tower.towerPassRecordData.HasAward();

    /// <summary>
    /// Exactly one of the two buttons shows: the one to collect while the property holds an award,
    /// otherwise the one that previews tomorrow's.
    /// </summary>
    private void ShowDailyAward(CRoleObject role)
    {
        bool hasAward = role.TextOf(ObjPropDefine.DailyTowerRwd).Length > 0;
        Need("everyDayAwardBtn").Active = hasAward;
        Need("haveReward").Active = !hasAward;
    }

    /// <summary>
    /// The floor below the current one is the highest won: with 6 as the current floor, the sweep
    /// award is that of floor 5. If no row is found, a tip appears instead. The unclamped number is
    /// used because curTower stops at the last floor, and one less than that would be too low once
    /// all are won.
    /// </summary>
    private static void ShowTomorrowsAward()
    {
        if (Floors?.Find((Climb?.towerRecordData.GetCurFloor() ?? 1) - 1) is { } highest)
            TaskAwardPanel.Show(Tower.GetAwards(highest, TowerRewardTypes.TOWER_REWARD_TYPE_SWEEP),
                TaskAwardPanel.AwardType.TowerTomorrow, addToHeadFlow: false);
        else
            ShowTipText("PolishTower_NoAward");
    }

    private void ShowMonster(string config)
    {
        // The third part of the resource path is the model, so a/b/c gives c. A missing row or a
        // shorter path returns early and leaves the picture unchanged.
        if (TemplateManager.GetTemplateData<NpcClientData>()?.Find(config)?.Resource.Split('/') is not [_, _, var model, ..])
            return;
        var picture = Need<RawImage>("model");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Tower", picture, picture.Node,
            new RoleModel { modelId = model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _uiModel, callback: info => ModelUIFactory.FillPicture(_uiModel = info));
    }
}
