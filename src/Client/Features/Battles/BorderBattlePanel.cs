/*
 * Draws the state of the border battle and turns the player's clicks into walks, requests and the
 * keg's skill. OnSubOpen draws the known towers, then listens for changes to towers, resources,
 * load and ram counts, each of which redraws its own part. What the player may take depends on
 * both _isNear and the battle's TransState, so OnVehicleGather and ShowCarried both call
 * ShowTakeButtons. OnSubClose stops the hint timer and clears the places and buttons.
 */
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;
using static Orrin.Client.MainView.PlayerMainPanel;
using static Orrin.Client.Messages.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The main window in the border battle: the towers of both nations at the top, rams and kegs at the left.</summary>
public sealed class BorderBattlePanel() : BattleBase<BorderBattle>(MainMode.BorderBattle, EnumLeftFunc.BorderBattle)
{
    private const string HintTimer = "BorderVehicleTimer";
    private const string KegSkill = "Border_S2";
    /// <summary>
    /// These kinds go to the place checks and to OnLogicBorderOnVehicle, and they index _isNear.
    /// TransState counts differently: a ram is 1 in both, but a carried keg is 2 there.
    /// </summary>
    private const int Ram = 1;
    private const int Keg = 0;

    /// <summary>
    /// Indexed by the tower's type, so the order matters: type 0 is the gate, 1 west and 2 east.
    /// The names are also part of the node paths.
    /// </summary>
    private static readonly string[] s_towerBars = ["gate", "west", "east"];

    /// <summary>Whether the role is at a place with kegs (0) or rams (1).</summary>
    private readonly bool[] _isNear = new bool[2];

    protected override string HelpKey => "BorderBattle_Help";

    protected override string LeaveQuestion => "CampBattle_LeaveBorderBattle";

    /// <summary>The role has entered or left a place with rams (1) or kegs (0).</summary>
    public void OnVehicleGather(int type, bool isNear)
    {
        _isNear[type] = isNear;
        ShowTakeButtons();
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("BorderCollect"), () => Take(Ram));
        BindButton(Need<Button>("BorderBoomCollect"), () => Take(Keg));
        BindButton(Need<Button>("SelfCar/Button"), () => WalkTo("Vehicle"));
        BindButton(Need<Button>("OtherCar/Button"), () => WalkTo("Boom"));
        BindButton(Need<Button>("BorderBoom"), static () =>
        {
            if (SkillControl.GetSkillCD(KegSkill) <= 0)
                SkillControl.CastSkill(KegSkill);
        });
    }

    protected override bool TakeFirstVisit()
    {
        bool isFirst = Config.GetBorderBattle();
        Config.SaveBorderBattle(true);
        return isFirst;
    }

    protected override void OnSubOpen(CRoleObject role)
    {
        SetleftTabFunc(EnumLeftFunc.Border);
        SetleftTabFunc(EnumLeftFunc.BorderBattle);
        Show(Need("BorderTowers"));
        CheckPosManager.OnVehicleAddChecks(PositionOf("Vehicle"), Ram);
        CheckPosManager.OnVehicleAddChecks(PositionOf("Boom"), Keg);
        // Towers may have been reported before the window opened, so the stored ones are drawn
        // here.
        foreach (var tower in Battle.battleFlagInfo.Values)
            ChangeFlagInfo(tower);
        Battle.FlagChanged.Add(this, ChangeFlagInfo);
        Observe(role, ObjPropDefine.UseVehicleSource, ShowResources);
        Observe(role, ObjPropDefine.PropFrontierTransState, ShowCarried);
        foreach (string count in (string[])[ObjPropDefine.VehicleJHNum, ObjPropDefine.VehicleCTNum])
            (GameSceneManager.mScene?.GetDataListener() as GameSceneListener)?.RegistPropChange(count, _ => ShowRams());
        ShowRams();
    }

    /// <summary>The keg's button only shows its key while an enemy is in range.</summary>
    protected override void OnFrame()
    {
        if (Need("BorderBoom").Active && SkillControl.GetSkillInfo(KegSkill) is { } skill)
            Need("BorderBoom/Key").Active = SkillDetermination.FindCanAttackObj(skill.AtkDistance) != null;
    }

    protected override void OnSubClose()
    {
        TimerManager.Destroy(HintTimer);
        // Forgets the places, so that the next opening doesn't offer a ram or a keg from where the
        // role stood before.
        Array.Clear(_isNear);
        Need("BorderCollectBG").Active = Need("BorderBoomCollectBG").Active = Need("BorderBoom").Active = false;
    }

    /// <summary>The configuration keys for a nation's positions begin with its letters.</summary>
    private static System.Numerics.Vector3 PositionOf(string key) =>
        UtilTools.ParseVector3(GameConfigManager.GetStrVal((Role?.Nation == 1 ? "JH" : "CT") + key));

    private static void WalkTo(string key) => Walks.PathFinding(PositionOf(key), fights: false, SupplyDistance);

    private static int RamCount(int nation) =>
        GameSceneManager.mScene?.QueryPropInt(nation == 1 ? ObjPropDefine.VehicleJHNum : ObjPropDefine.VehicleCTNum, out int count) == true
            ? count
            : 0;

    /// <summary>
    /// The request to the server only goes out from the wait slider's callback, and the slider
    /// itself only starts from the callback of OnFoot.
    /// </summary>
    private void Take(int kind) => Node.GetComponent<GatherBlock>()!.OnFoot(() =>
        Node.GetComponent<GatherBlock>()!.ShowWaitSlider(GameConfigManager.GetIntVal("BorderCollectTime"),
            () => BorderBattle.OnLogicBorderOnVehicle(kind)));

    /// <summary>Offers a ram or a keg that is near, unless the role has one already.</summary>
    private void ShowTakeButtons()
    {
        Need("BorderCollectBG").Active = _isNear[Ram] && Battle.TransState == 0;
        Need("BorderBoomCollectBG").Active = _isNear[Keg] && Battle.TransState == 0;
    }

    private void ShowRams()
    {
        // Without a role the texts fall back to nation 1. For nation 2, the other side is 3 - 2 =
        // 1.
        int own = Role?.Nation ?? 1;
        Need<Text>("SelfCar/Text").Content = UtilTools.FormatWith(TextManager.GetUIString("BorderBattlePanel_OwnRams"), RamCount(own));
        Need<Text>("OtherCar/Text").Content =
            UtilTools.FormatWith(TextManager.GetUIString("BorderBattlePanel_OtherRams"), RamCount(3 - own));
    }

    /// <summary>Also repeats a hint about what the player can still take.</summary>
    private void ShowResources()
    {
        int left = Battle.Resources;
        Need<Text>("Res/Text").Content = UtilTools.FormatWith(TextManager.GetUIString("BorderBattlePanel_Resources"), left);
        // A role that has a ram or a keg gets no hint. Otherwise the ram comes first: it needs a
        // count below the nation's maximum and enough resources. If either is lacking, the keg is
        // suggested when the resources suffice for it, and else nothing.
        string hint = Battle.TransState != 0 ? ""
            : RamCount(Role!.Nation) < GameConfigManager.GetIntVal("BorderVehicleMaxNum")
                && left >= GameConfigManager.GetIntVal("BorderVehicleRes")
                ? "BorderBattlePanel_VehicleTip"
            : left >= GameConfigManager.GetIntVal("BorderBoomRes") ? "BorderBattlePanel_BoomTip" : "";
        // The timer holds the hint chosen at the time, so the old one has to go before a new one
        // starts, and also when there is nothing left to suggest.
        TimerManager.Destroy(HintTimer);
        if (hint.Length > 0)
            TimerManager.AddTimerRepeat(HintTimer, GameConfigManager.GetIntVal("BorderTipTime"), _ => ShowTipText(hint));
    }

    private void ShowCarried()
    {
        int state = Battle.TransState;
        Need("BorderBoom").Active = state == 2;
        ShowTakeButtons();
        // While the role drives a ram, the scene's objects with the BorderCarId configuration are
        // hidden; any other state shows them again.
        foreach (var stand in ObjectManager.mObjects.Values.Where(static gameObject =>
            gameObject.mConfig == GameConfigManager.GetStrVal("BorderCarId")))
            stand.SetActive(state != 1);
        // The hint depends on TransState too, so it's chosen anew even if the resources are the
        // same.
        ShowResources();
    }

    private void ChangeFlagInfo(CampBattleMapInfo tower)
    {
        // There are bars for types 0 to 2 of nations 1 and 2. Type 3 would run past the end of
        // s_towerBars.
        if (tower.type >= s_towerBars.Length || tower.Nation is not (1 or 2))
            return;
        var bar = Need<Slider>($"BorderTowers/Nation{tower.Nation}/{s_towerBars[tower.type]}");
        bar.Value = tower.Hp / 100f;
        // A tower that falls can make another one its nation's next, so the items for both nations
        // follow each change.
        ShowNextTower(1);
        ShowNextTower(2);
    }

    private void ShowNextTower(int nation)
    {
        var item = Need(nation == Role?.Nation ? "BorderBattleMoudle/Own" : "BorderBattleMoudle/Other");
        var tower = Battle.NextTower(nation);
        item.Active = tower != null;
        if (tower == null || TemplateManager.GetTemplateData<BattleBuildingData>()?.Find(tower.buildingId) is not { } row)
            return;
        item.FindChild("Hp")!.GetComponent<Slider>()!.Value = tower.Hp / 100f;
        item.FindChild("Hp")!.GetComponent<Widget>()!.Color = ColorOf(nation);
        item.FindChild("lblHp")!.GetComponent<Text>()!.Content = $"{tower.Hp}%";
        item.FindChild("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row.Name)!;
        item.FindChild("Icon")!.GetComponent<UISprite>()!.spriteName = row.SpriteName;
        // Bound again at each call, so that a click leads to the tower now shown and not to the
        // one before it.
        BindButton(item.GetComponent<Button>(), () => RePathfing(row));
    }
}
