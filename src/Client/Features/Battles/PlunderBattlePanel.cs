/*
 * Paints the plunder battle window from the role's PlunderBattle state: the scores of both sides,
 * the goods of the own guild, and a row for each building that still stands. OnSubOpen paints
 * everything once and then subscribes to the battle's events, so a score change repaints the
 * scores and goods, and a flag, state or order change repaints the buildings. The latest order is
 * kept in _order, where ShowBuildings finds its text and mark. A click on a row runs GoTo and its
 * command button runs Command; both ask IsBlocked once the preparation is over.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using static Orrin.Client.MainView.PlayerMainPanel;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The main window in a plunder battle: the guilds, the goods of the role's own one, and the buildings.</summary>
public sealed class PlunderBattlePanel() : BattleBase<PlunderBattle>(MainMode.PlunderBattle, EnumLeftFunc.PlunderBattle)
{
    /// <summary>The ids of the buildings, from the tower before the gate to the chest.</summary>
    private static readonly string[] s_buildings = ["5", "4", "3", "2", "1"];

    private NodeCopies? _items;
    /// <summary>
    /// The building of the latest order and the words to show there. The empty pair stands for no
    /// order, as no building id is empty.
    /// </summary>
    private (string Building, string Words) _order = ("", "");

    protected override string HelpKey => "PlunderBattle_Help";

    protected override string LeaveQuestion => "CampBattle_LeaveCampBattle";

    protected internal override void OnInit() => _items = new(Need("PlunderBuilding"));

    protected override bool TakeFirstVisit()
    {
        bool isFirst = Config.GetPlunderBattle();
        Config.SavePlunderBattle(true);
        return isFirst;
    }

    protected override void OnSubOpen(CRoleObject role)
    {
        // Drops an order left from an earlier opening, which would otherwise mark a building until
        // the next order arrives.
        _order = ("", "");
        Show(Need("BattleSides"), Need("PlunderRes"));
        ShowScores(Battle);
        ShowBuildings();
        Battle.ScoreChanged.Add(this, ShowScores);
        Battle.FlagChanged.Add(this, _ => ShowBuildings());
        Battle.StateChanged.Add(this, _ => ShowBuildings());
        // The order is stored before the repaint, because ShowBuildings takes it from the field
        // and not from the event.
        Battle.Ordered.Add(this, order =>
        {
            _order = order;
            ShowBuildings();
        });
        // The command button depends on the guild position, so the rows are painted again when the
        // role gains or loses it.
        Observe(role, ObjPropDefine.PropGuildPosition, ShowBuildings);
    }

    protected override void OnSubClose() => CountDown.Stop(Need<Text>("PlunderOver"));

    /// <summary>The name of a building in the colour of the side that holds it.</summary>
    private string ChangeName(BattleBuilding row, CampBattleMapInfo flag) => flag.CampType switch
    {
        EnumCamp.Attack => LabelTool.BattleRed(Battle.NameOf(row)),
        EnumCamp.Defend => LabelTool.BattleBlue(Battle.NameOf(row)),
        _ => LabelTool.WhiteGrey(Battle.NameOf(row)),
    };

    /// <summary>
    /// The arms are tried in order: only exactly 100 is green, 10 and below are red, and the rest
    /// is grey. So 8 gives a red "8%" and 62 a grey "62%".
    /// </summary>
    private static string HealthOf(int percent) => percent switch
    {
        100 => LabelTool.BattleGreen("100%"),
        < 11 => LabelTool.BattleRed($"{percent}%"),
        _ => LabelTool.WhiteGrey($"{percent}%"),
    };

    private void ShowScores(PlunderBattle battle)
    {
        // The camp's number also picks the side to fill, so guilds with neither camp are left out.
        foreach (var guild in battle.battleOrgsDic.Values)
            if (guild.camp is EnumCamp.Attack or EnumCamp.Defend)
                ShowSide((int)guild.camp, guild.orgName, guild.point, guild.orgShortName, GuildLife.GetGuildIcon(guild.orgIcon));
        Need<Text>("PlunderScore").Content = UtilTools.FormatWith(TextManager.GetUIString("AreaBattle_Score"), battle.selfScore);
        Need<Text>("PlunderRank").Content = UtilTools.FormatWith(TextManager.GetUIString("PlunderBattle_Rank"), battle.selfRank);
        BindPlunderInfo(battle);
    }

    /// <summary>
    /// Shows the goods of the role's guild. After the battle, shows why it has ended, and the time until the players are sent home.
    /// </summary>
    private void BindPlunderInfo(PlunderBattle battle)
    {
        // Each reason other than NORMAL means that the battle has ended. The countdown and the
        // goods then swap places, so both are never visible together.
        bool isOver = battle.curPlunderReason != PlunderEndReason.PLUNDER_END_REASON_NORMAL;
        Need("PlunderOver").Active = isOver;
        Need("PlunderHeld").Active = !isOver && battle.curBorderBattleInfo != null;
        // The text is built again from the current reason whenever the countdown asks for it:
        // reason 1 uses the key PlunderBattle_OverReason1, with the time left filled in.
        if (isOver)
            CountDown.Start(Need<Text>("PlunderOver"), battle.curPlunderOverTime,
                left => UtilTools.FormatWith(TextManager.GetUIString($"PlunderBattle_OverReason{(int)battle.curPlunderReason}"), left));
        // Without goods there is nothing to fill in, and PlunderHeld has already been hidden
        // above.
        if (battle.curBorderBattleInfo is not { } goods)
            return;
        BindText(Need<Text>("PlunderHeld/Title"), goods.camp == EnumCamp.Attack ? "CampBattle_AtkRes" : "CampBattle_DefRes");
        Need<Text>("PlunderHeld/Money").Content = $"{goods.moneyNum:N0}";
        Need<Text>("PlunderHeld/Treasures").Content = $"{goods.treNum}";
        Need("PlunderHeld/Treasures").Active = Need("PlunderHeld/Treasure").Active = goods.treNum > 0;
        BindImage(Need<Image>("PlunderHeld/Treasure"), PlunderBattle.OnGetTreasureIcon(goods.treId));
    }

    private void ShowBuildings()
    {
        // A building without a flag compares as null > 0, which is false, so it's left out just
        // like one with no health. Ids without a template row are dropped by OfType. The order of
        // s_buildings is kept: if "5" has fallen, the list starts with "4".
        var standing = s_buildings.Where(id => Battle.battleFlagInfo.GetValueOrDefault(id)?.Hp > 0)
            .Select(static id => TemplateManager.GetTemplateData<BattleBuildingData>()?.Find(id)).OfType<BattleBuilding>().ToList();
        _items!.Show(standing, (item, row) =>
        {
            // The filter above let through only ids that have a flag, so the entry is read
            // directly.
            var flag = Battle.battleFlagInfo[row.ID];
            item.Find("Icon")!.GetComponent<UISprite>()!.spriteName = Battle.GetBattleNpcStr(row.SpriteName);
            item.Find("Name")!.GetComponent<Text>()!.Content = ChangeName(row, flag);
            item.Find("Hp")!.GetComponent<Text>()!.Content = HealthOf(flag.Hp);
            // The slider takes a fraction, so a health of 62 becomes 0.62.
            item.Find("Life")!.GetComponent<Slider>()!.Value = flag.Hp / 100f;
            // The Cannot state comes first and hides even an order for this building. Otherwise
            // the order's words replace the building's own tip, such as
            // PlunderBattle_BuildingTip4.
            item.Find("Desc")!.GetComponent<Text>()!.Content = flag.State == EnumBattleFlagState.Cannot
                ? TextManager.GetUIString("CampBattle_BeKilled")!
                : _order.Building == row.ID ? _order.Words
                : TextManager.GetUIString($"PlunderBattle_BuildingTip{row.ID}")!;
            item.Find("Order")!.Active = _order.Building == row.ID;
            BindButton(item.GetComponent<Button>(), () => GoTo(row));
            // Only a role with guild position 0 whose guild takes part in this battle can give
            // orders; without a role the pattern fails and the button is hidden.
            item.Find("CommandBtn")!.Active = Role is { miGuildPosition: 0 } master
                && Battle.battleOrgsDic.ContainsKey(master.mstrGuildName);
            BindButton(item.Find("CommandBtn")!.GetComponent<Button>(), () => Command(row.ID), coolTime: 3);
        });
    }

    /// <summary>
    /// Orders are refused during the preparation. Later, only the attackers are held back by the
    /// tower, so defenders can send an order for each building shown. If the role's guild isn't in
    /// the battle, its camp is null and the tower check doesn't apply.
    /// </summary>
    private void Command(string building)
    {
        if (Battle.battleState == BattleState.BATTLE_STATE_PREPARE)
            ShowTipText("CampBattle_CommandTip");
        else if (IsBlocked(building) && Battle.battleOrgsDic.GetValueOrDefault(Role?.mstrGuildName ?? "")?.camp == EnumCamp.Attack)
            ShowTipText("CampBattle_PathTip2");
        else
            Battle.OnLogicCommand(building);
    }

    /// <summary>The buildings behind the gate can't be reached until the tower before it has fallen.</summary>
    private bool IsBlocked(string building) =>
        building != PlunderBattle.Tower && Battle.battleFlagInfo.GetValueOrDefault(PlunderBattle.Tower)?.Hp > 0;

    /// <summary>
    /// Unlike Command, this doesn't look at the camp: while the tower stands, both sides get the
    /// tip for the buildings behind it. During the preparation the check is skipped and the walk
    /// begins at once.
    /// </summary>
    private void GoTo(BattleBuilding row)
    {
        if (Battle.battleState != BattleState.BATTLE_STATE_PREPARE && IsBlocked(row.ID))
            ShowTipText("CampBattle_PathTip2");
        else
            RePathfing(row);
    }
}
