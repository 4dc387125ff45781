/*
 * Draws the battle between servers from the state in CrossBattle. OnInit prepares the copies of
 * the flag row, OnSubOpen draws what is known, listens to ScoreChanged and requests the full
 * state, and each later change runs ShowAll again. The window changes nothing in the battle
 * itself; a press on a flag only starts the walk there. The activity window sends the request to
 * join, and the stages open both windows, the battle with sample messages.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;
using static Orrin.Client.MainView.PlayerMainPanel;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The main window in a battle against another server: the kills of both sides at the top, the flags at the left.</summary>
public sealed class CrossBattlePanel() : BattleBase<CrossBattle>(MainMode.CrossBattle, EnumLeftFunc.CrossBattle)
{
    private NodeCopies? _flags;

    protected override string HelpKey => "CrossBattle_Help";

    protected override string LeaveQuestion => "CampBattle_LeaveCampBattle";

    protected internal override void OnInit() => _flags = new(Need("CrossFlag"));

    /// <summary>
    /// The state already held is drawn first, so the window isn't blank until the answer comes. The
    /// listener is added before the request, so the answer can't be missed.
    /// </summary>
    protected override void OnSubOpen(CRoleObject role)
    {
        Show(Need("BattleSides"));
        ShowAll(Battle);
        Battle.ScoreChanged.Add(this, ShowAll);
        CrossBattle.OnLogicCrossBattleSynInfo();
    }

    /// <summary>
    /// The first matching arm wins: a locked flag shows its state whatever its health. Otherwise 50
    /// is green, 49 is red, and 0 gives the text for a fallen flag.
    /// </summary>
    private static string HealthOf(CrossBattleMapInfo flag) => flag switch
    {
        { State: EnumCrossBattleFlagState.Cannot } => TextManager.GetUIString("CampBattle_FlagState0")!,
        { Hp: > 49 } => LabelTool.BattleGreen($"{flag.Hp}%"),
        { Hp: not 0 } => LabelTool.BattleRed($"{flag.Hp}%"),
        _ => TextManager.GetUIString("CampBattle_FlagState2")!,
    };

    private void ShowAll(CrossBattle battle)
    {
        // Passes the time that remains, which is zero or negative once the combo has run out.
        Board.ShowCombo(battle.Combo.Count, battle.Combo.End - World.Clock.RealTime);
        foreach (var (side, kills) in ((int, int)[])[(1, battle.SideKills.Attack), (2, battle.SideKills.Defend)])
            ShowSide(side, TextManager.GetUIString(side == Role?.mCamp ? "CampBattle_Own" : "CampBattle_Enemy")!, kills, "");
        Need<Text>("CrossKills").Content = UtilTools.FormatWith(TextManager.GetUIString("AreaBattle_Kills"), battle.Kills);
        Need<Text>("CrossStreak").Content = UtilTools.FormatWith(TextManager.GetUIString("CrossBattle_Streak"), battle.BestStreak);
        _flags!.Show(battle.campBattleFlagInfo.Values, (item, flag) =>
        {
            item.Find("Icon")!.GetComponent<UISprite>()!.Color = ColorOf(flag.CampType);
            item.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"CampBattle_{flag.FlagIndex}")!;
            item.Find("Hp")!.GetComponent<Text>()!.Content = HealthOf(flag);
            BindButton(item.GetComponent<Button>(), () =>
            {
                // The row is looked up at the press, and without one the press does nothing.
                if (CrossBattle.RowOf(flag.FlagIndex) is { } row)
                    RePathfing(row);
            });
        });
    }
}

/// <summary>Describes the battles against other servers, and lets the player join.</summary>
public sealed class CrossBattleActivityPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindText("Words", "CrossBattleActivityPanel_Words");
        BindButton("CloseBtn", HideSelf);
        BindButton("EnterBtn", () =>
        {
            // The window closes without waiting for an answer; the change of server follows only
            // when the server sends the order to enter.
            CrossBattle.OnLogicJoinCrossBattle();
            HideSelf();
        });
    }

    protected override Button? FindEnterButton() => Need<Button>("EnterBtn");
}

public sealed class CrossBattleActivityPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<CrossBattleActivityPanel>();
}

/// <summary>Both sides hold two flags, and the one in the middle is neutral.</summary>
public sealed class CrossBattleStage() : BattleStage(701, MainMode.CrossBattle, CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR)
{
    protected override void Open()
    {
        base.Open();
        // The leading 5 is the length of the list and has to match the number of flags after it.
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING, 5,
            Flag(61, 0, 100), Flag(62, 1, 72), Flag(63, 2, 100), Flag(64, 1, 100), Flag(65, 2, 31));
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, 2, 1, 17, 0, 0, 2, 12, 0, 0);
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA, 4, 4);
        // The second total is what makes a combo: 4 only sets the base, and 6 then counts as two
        // kills in a row.
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA, 6, 4);
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM, 62);
        Say(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LEFTTIME, 412);
    }

    /// <summary>
    /// With side 1, flags 62 and 64 appear as the role's own, 63 and 65 as the enemy's, and 61 as
    /// neutral.
    /// </summary>
    protected override void Prepare(CRoleObject role) => role.mCamp = 1;

    /// <summary>
    /// The reverse of the unpacking in CrossBattle. The lowest byte stays 0, so enemy flags made
    /// here can be taken.
    /// </summary>
    private static int Flag(int number, int side, int health) => (health << 24) | (side << 16) | (number << 8);
}
