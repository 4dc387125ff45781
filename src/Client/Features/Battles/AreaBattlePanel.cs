/*
 * Shows one side's view of the area battle and sends the guild master's orders. OnInit wires the
 * buttons once; OnSubOpen then draws the scores and beasts and subscribes to the battle and to two
 * role properties. From there, score changes go to ShowScores, while beast, state, camp and guild
 * position changes go to ShowBosses. Both methods redraw from the current data, so they can run in
 * any order and as often as needed.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using static Orrin.Client.MainView.PlayerMainPanel;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The main window in the battle for an area: the scores of both sides at the top, the beasts at the left, and orders for masters of
/// guilds.
/// </summary>
public sealed class AreaBattlePanel() : BattleBase<AreaBattle>(MainMode.AreaBattle, EnumLeftFunc.AreaBattle)
{
    private NodeCopies? _bosses;

    protected override string HelpKey => "AreaBattle_Help";

    /// <summary>
    /// Missing template data gives an empty list, so ShowBosses then simply has no rows to fill.
    /// </summary>
    private static List<BattleBuilding> Rows => [.. TemplateManager.GetTemplateData<AreaBattleData>()?.GetAll() ?? []];

    /// <summary>
    /// Position 0 is the guild's master. Without a role the comparison is null == 0, which is
    /// false, so nobody can command.
    /// </summary>
    private static bool CanCommand => Role?.miGuildPosition == 0;

    protected internal override void OnInit()
    {
        _bosses = new(Need("AreaBoss"));
        BindButton(Need<Button>("AreaFight"), () => BattleFindPath("AreaBattlePlayerPos"));
        // Each pass has its own order variable, so each button's handler keeps the order it was
        // bound with.
        foreach (var (button, order) in ((string, PowerOrderTypes)[])
            [("OrderAttack", PowerOrderTypes.POWER_ORDER_TYPE_ATT), ("OrderRetreat", PowerOrderTypes.POWER_ORDER_TYPE_DEF),
                ("OrderGather", PowerOrderTypes.POWER_ORDER_TYPE_CALL)])
            BindButton(Need<Button>(button), () => AreaBattle.OnLogicAreaCommand(order), coolTime: 3);
    }

    protected override bool TakeFirstVisit()
    {
        bool isFirst = Config.GetAreaBattle();
        Config.SaveAreaBattle(true);
        return isFirst;
    }

    protected override void OnSubOpen(CRoleObject role)
    {
        Show(Need("BattleSides"));
        ShowScores(Battle);
        ShowBosses();
        Battle.ScoreChanged.Add(this, ShowScores);
        Battle.BossChanged.Add(this, _ => ShowBosses());
        Battle.StateChanged.Add(this, _ => ShowBosses());
        Observe(role, ObjPropDefine.PropCamp, ShowBosses);
        Observe(role, ObjPropDefine.PropGuildPosition, ShowBosses);
    }

    /// <summary>
    /// ShowBosses is what turns the orders on, so they are switched off here when the window
    /// closes.
    /// </summary>
    protected override void OnSubClose() => Need("AreaOrders").Active = false;

    private void ShowScores(AreaBattle battle)
    {
        // The second argument is the time left, not the end: the combo's end minus the current
        // real time.
        Board.ShowCombo(battle.Combo.Count, battle.Combo.End - World.Clock.RealTime);
        foreach (var side in battle.areaBattleOrgsDic.Values)
        {
            // The camp's number selects the side to fill, so entries of any other camp have no
            // place at the top and are skipped.
            if (side.camp is not (EnumCamp.Attack or EnumCamp.Defend))
                continue;
            string count = $"{(side.camp == EnumCamp.Attack ? battle.areaAtkNum : battle.areaDefNum)}",
                guild = GuildLife.GetGuildIcon(side.orgIcon);
            ShowSide((int)side.camp, side.orgShortName, side.point, count, guild.Length > 0 ? guild : "team");
        }
        Need<Text>("AreaBattleMoudle/Own/Kills").Content = UtilTools.FormatWith(TextManager.GetUIString("AreaBattle_Kills"), battle.Kills);
        Need<Text>("AreaBattleMoudle/Own/Score").Content = UtilTools.FormatWith(TextManager.GetUIString("AreaBattle_Score"), battle.Score);
    }

    private void ShowBosses()
    {
        // This is evaluated again on every redraw, which is why a change of guild position leads
        // here: a role that gains or loses the post sees the orders change.
        Need("AreaOrders").Active = CanCommand;
        _bosses!.Show(Rows, (item, row) =>
        {
            // Null when the battle has no entry for this beast; the checks below then give no
            // countdown and no command button.
            var boss = Battle.AreaBossInfos.GetValueOrDefault(row.ID);
            item.Find("Icon")!.GetComponent<UISprite>()!.spriteName = row.SpriteName;
            item.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row.Name)!;
            var state = item.Find("Time")!.GetComponent<Text>()!;
            // An earlier redraw may have left a countdown on this label, and it would write over
            // the new text if it kept running.
            CountDown.Stop(state);
            string text = state.Content = Battle.StateOf(row.ID);
            // Only an absent beast with time left counts down: time 62 starts a countdown behind
            // the state's text, while time 0 leaves the text alone.
            if (boss is { bRefresh: false, time: > 0 })
                CountDown.Start(state, boss.time, left => UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaBack"),
                    text, UtilTools.TimeFormatWithoutHour(left)));
            BindButton(item.GetComponent<Button>(), () => RePathfing(row));
            BindButton(item.Find("Award")!.GetComponent<Button>(),
                () => UIManager.CreatePanel<AreaBossPanel>(window => window.ShowBossRewardPanel(row.ID)));
            item.Find("CommandBtn")!.Active = CanCommand && boss?.bRefresh == true;
            BindButton(item.Find("CommandBtn")!.GetComponent<Button>(),
                () => AreaBattle.OnLogicAreaCommand(PowerOrderTypes.POWER_ORDER_TYPE_BOSS, row.ID), coolTime: 3);
        });
    }
}
