/*
 * Runs the shared battle controls from Begin, which BattleBase calls on entry, until End. OnInit
 * binds the buttons that don't depend on a battle. Begin draws the clock, map and ranking once,
 * then subscribes the same drawing methods to the battle, the map marks and the scan cooldown.
 * Ranking requests go out through the battle's delegates, and the answer comes back through
 * Ranked. The help and ranking boards share one hold on the joystick.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The parts of the main window that battles share: the clock, the map with the scan for enemies, the help, the ranking and the exit.
/// </summary>
public sealed class BattleBoard : MainBlock
{
    /// <summary>The index of the small map, as in <see cref="MapConfigManager.GetMapProperty"/>.</summary>
    private const int SmallMap = 1;

    /// <summary>The columns that some rankings don't have: their titles, cells and values.</summary>
    private static readonly (string Title, string Cell, Func<CampBattleRank, int> Value)[] s_columns =
    [
        ("Title4", "RankKill", static entry => entry.killNum), ("Title5", "RankDie", static entry => entry.dieNum),
        ("Title6", "RankHelp", static entry => entry.helpNum), ("Title7", "RankPoint", static entry => entry.point),
    ];

    private MarkPainter? _marks;
    private Node? _row;
    private BigmapController? _bigmapController;
    private MapProjection? _map;
    private BattleFeature? _battle;
    private string _help = "";
    private int _page;
    /// <summary>
    /// Selects Groups or Fighters in ShowRanks. Ranked doesn't tell which list has arrived, so this
    /// must be set before a redraw.
    /// </summary>
    private bool _ranksGuilds;

    protected internal override void OnInit()
    {
        _marks = new(Need("BattleMap/View/Marks/MapMark"), Need("BattleMap/View/Marks"), isLarge: false);
        _row = Need("BattleRankRow");
        BindButton(Need<Button>("BattleMap/Open"), () => UIManager.CreatePanel<MapPanel>(), ButtonAniType.none);
        BindButton(Need<Button>("BattleScan"), BattleUnits.OnLogicScan);
        BindButton(Need<Button>("BattleHelpBtn"), ShowHelp);
        BindButton(Need<Button>("BattleRankBtn"), () =>
        {
            OpenBoard(Need("BattleRank"));
            RequestRanks(ranksGuilds: _battle?.RequestGroups != null);
        });
        BindButton(Need<Button>("OfGuilds"), () => RequestRanks(ranksGuilds: true));
        BindButton(Need<Button>("OfFighters"), () => RequestRanks(ranksGuilds: false));
        foreach (string close in (string[])["BattleHelp/Frame/CloseHelp", "BattleHelp/CloseHelp2", "BattleRank/Frame/CloseRank"])
            BindButton(Need<Button>(close), CloseBoards, ButtonAniType.none);
        BindButton(Need<Button>("BattleHelp/Frame/Left"), () => TurnPage(-1));
        BindButton(Need<Button>("BattleHelp/Frame/Right"), () => TurnPage(1));
    }

    /// <summary>While the player reads the result, the question whether to leave isn't needed any more.</summary>
    private static bool IsResultShown => UIManager.HasPanel<CampBattleOverPanel>() || UIManager.HasPanel<MeleeOverPanel>();

    /// <summary>Call this when the role has entered a battle.</summary>
    /// <param name="help">The keys of its help pages start with this. The number of the page follows, from 1.</param>
    /// <param name="leaveQuestion">The key of the question before the player leaves. Empty leaves at once.</param>
    internal void Begin(CRoleObject role, BattleFeature battle, string help, string leaveQuestion)
    {
        (_battle, _help) = (battle, help);
        Need("BattleRankBtn").Active = battle.RequestRanking != null;
        Need("BattleRankTabs").Active = battle.RequestGroups != null;
        BindText(TitleOf("Title6").GetComponent<Text>(), battle.HelpTitle);
        // Reset before ShowRanks below, or a guild tab left from an earlier battle would fill the
        // list from Groups.
        _ranksGuilds = false;
        // Bound here and not in OnInit, because the handler captures this battle and its question.
        BindButton(Need<Button>("BattleLeave"), () =>
        {
            if (leaveQuestion.Length > 0)
                WayOut.Ask(leaveQuestion, battle.Leave, static () => !IsResultShown);
            else
                battle.Leave();
        });
        SetScanCD(0);
        ShowRanks(battle);
        ShowMap(role);
        BattleStart(battle);
        battle.StateChanged.Add(this, BattleStart);
        battle.Ranked.Add(this, ShowRanks);
        role.Get<BattleUnits>().ScanCooldown.Add(this, SetScanCD);
    }

    /// <summary>
    /// Clears the battle first, so that a late press on a ranking tab requests nothing and OnFrame
    /// stops updating the map. The clock, the combo tween and the countdown window are each stopped
    /// separately.
    /// </summary>
    internal void End()
    {
        (_battle, _bigmapController) = (null, null);
        CloseBoards();
        CountDown.Stop(Need<Text>("BattleTime"));
        ShowCombo(0, 0);
        UIManager.HidePanel<CountDownPanel>();
    }

    /// <summary>Shows the player's kills in quick succession. The bar shows the time left for the next kill.</summary>
    public void ShowCombo(int count, double seconds)
    {
        var bar = Need<Slider>("BattleCombo/Time");
        // The old tween must stop first: its steps would overwrite the new value, and its end
        // would hide the new combo.
        Orrin.Engine.Tweens.Tween.Stop(bar);
        Need("BattleCombo").Active = count > 0 && seconds > 0;
        if (count == 0 || seconds <= 0)
            return;
        Need<Text>("BattleCombo/Count").Content = $"× {count}";
        int full = GameConfigManager.GetIntVal("AreaBattleComboTime");
        // With a full time of 10 and 4 seconds left, the bar starts at 0.4 and reaches 0 after 4
        // seconds. Longer times are capped at 1, and a full time of 0 gives 1 instead of a
        // division by zero.
        bar.Value = full > 0 ? Math.Min(1, (float)seconds / full) : 1;
        Orrin.Engine.Tweens.Tween.Value(bar.Value, 0, seconds, left => bar.Value = left, bar)
            .OnEnd(() => Need("BattleCombo").Active = false);
    }

    public void ShowHelp()
    {
        _page = 1;
        ShowPage();
        OpenBoard(Need("BattleHelp"));
    }

    protected internal override bool TryClose()
    {
        if (!Need("BattleHelp").Active && !Need("BattleRank").Active)
            return false;
        CloseBoards();
        return true;
    }

    protected override void OnFrame() => _bigmapController?.UpdateRoleSpritePos();

    /// <summary>
    /// Holds the joystick while a board is open. CloseBoards gives it back, so a new way to close a
    /// board must go through that method.
    /// </summary>
    private void OpenBoard(Node board)
    {
        board.Active = true;
        UIManager.HoldJoystick(this);
    }

    private void CloseBoards()
    {
        Need("BattleHelp").Active = Need("BattleRank").Active = false;
        UIManager.FreeJoystick(this);
    }

    private Node TitleOf(string column) => Need($"BattleRankTable/Titles/{column}");

    /// <summary>Requests the ranking of guilds or that of fighters.</summary>
    private void RequestRanks(bool ranksGuilds)
    {
        _ranksGuilds = ranksGuilds;
        Need<Button>("OfGuilds").IsChosen = ranksGuilds;
        Need<Button>("OfFighters").IsChosen = !ranksGuilds;
        (ranksGuilds ? _battle?.RequestGroups : _battle?.RequestRanking)?.Invoke();
        // Draws what the battle already holds, so the chosen tab takes effect at once. The reply
        // draws again through Ranked.
        if (_battle != null)
            ShowRanks(_battle);
    }

    /// <summary>
    /// ShowPage keeps the number in range: it hides Left on page 1 and Right when the next page has
    /// no text.
    /// </summary>
    private void TurnPage(int pages)
    {
        _page += pages;
        ShowPage();
    }

    /// <summary>
    /// With the prefix "Camp", page 2 reads the keys "Camp2_Title" and "Camp2", and Right appears
    /// only if "Camp3" exists. The numbers must have no gaps, since the first missing key ends the
    /// help.
    /// </summary>
    private void ShowPage()
    {
        BindText(Need<Text>("BattleHelp/Frame/Head/Title"), $"{_help}{_page}_Title");
        BindText(Need<Text>("BattleHelp/Frame/Words"), $"{_help}{_page}");
        Need("BattleHelp/Frame/Left").Active = _page > 1;
        Need("BattleHelp/Frame/Right").Active = TextManager.HasUIString($"{_help}{_page + 1}");
    }

    private void ShowMap(CRoleObject role)
    {
        if (MapConfigManager.GetSceneIDComparisionData(GameSceneManager.sceneID) is { } scene)
            BindImage(Need<Image>("BattleMap/View/regionImage"), ResourceDefine.MapTexPath + "Regionmap/" + scene.RegionId);
        // Must precede DrawMarks, which places the marks with this projection and draws nothing
        // without it.
        _map = MapProjection.Of(GameSceneManager.sceneID, SmallMap);
        _bigmapController = new(Need("BattleMap"), SmallMap);
        DrawMarks(role.Get<MapMarks>());
        role.Get<MapMarks>().Changed.Add(this, DrawMarks);
    }

    private void DrawMarks(MapMarks marks)
    {
        if (_map != null)
            _marks!.Draw(marks.All, _map.ToMap);
    }

    /// <summary>Shows the phase and the remaining time.</summary>
    private void BattleStart(BattleFeature battle)
    {
        var (state, seconds) = (battle.battleState, battle.SecondsLeft);
        // The time condition applies to both phases. With 10 seconds left, PREPARE counts down to
        // the start and COUNTDOWN to the end. Other phases, or a time of 0, hide the large
        // countdown.
        if (state is BattleState.BATTLE_STATE_PREPARE or BattleState.BATTLE_STATE_COUNTDOWN && seconds > 0)
            CountDownPanel.Start(seconds, state == BattleState.BATTLE_STATE_PREPARE
                ? CountDownPanel.CountDownType.battleStart
                : CountDownPanel.CountDownType.battleEnd);
        else
            UIManager.HidePanel<CountDownPanel>();
        BindText(Need<Text>("BattleState"), state == BattleState.BATTLE_STATE_PREPARE ? "CampBattle_Prepare" : "CampBattle_Start");
        CountDown.Start(Need<Text>("BattleTime"), seconds, UtilTools.TimeFormatWithoutHour);
    }

    /// <summary>
    /// Below 1, the button is usable and the label hidden. With 5, the button locks and the label
    /// counts down, and its end calls this again with 0 to unlock the button.
    /// </summary>
    private void SetScanCD(int second)
    {
        Need<Button>("BattleScan").Usable = second < 1;
        Need("BattleScan/CD").Active = second >= 1;
        if (second >= 1)
            CountDown.Start(Need<Text>("BattleScan/CD"), second, static left => $"{left}", () => SetScanCD(0));
    }

    private void ShowRanks(BattleFeature battle)
    {
        // A copy, so the indices that the rows use stay valid when the battle clears and refills
        // its list.
        CampBattleRank[] ranks = [.. _ranksGuilds ? battle.Groups : battle.Fighters];

        // Some battles only send the kills.
        foreach (var (title, _, value) in s_columns)
            TitleOf(title).Active = Array.Exists(ranks, entry => value(entry) != 0);
        // The titles must be set before the rows, whose cells read them. If two fighters have 3
        // and 0 kills and no deaths, their kills show "3" and "0" and their deaths stay empty. An
        // empty ranking hides all four titles.
        LoopScrollManager.Start(Need<RecyclingList>("BattleRanks"), ranks.Length, (row, index, _) =>
        {
            var entry = ranks[index];
            // Without a role, the friend check yields null, which doesn't equal false, so no
            // button appears.
            bool isStranger = battle.OffersFriends && entry.name != Role?.Name
                && Role?.Get<Friendships>().IsInFriendList(entry.name) == false;
            row.Find("AddFriend")!.Active = isStranger;
            if (isStranger)
                BindButton(row.Find("AddFriend")!.GetComponent<Button>(), () => Role?.Get<Friendships>().AddFriend(entry.name), coolTime: 3,
                    subject: entry.name);
            row.Find("Own")!.Active = _ranksGuilds ? entry.name == Role?.mstrGuildName : battle.IsOwn(entry);
            (string Node, string Text)[] cells =
            [
                ("RankNum", $"{entry.rank}"), ("RankName", Text.Escape(entry.name)), ("RankGuild", Text.Escape(entry.orgName)),
                .. s_columns.Select(column => (column.Cell, TitleOf(column.Title).Active ? $"{column.Value(entry)}" : "")),
            ];
            foreach (var (node, text) in cells)
                row.Find(node)!.GetComponent<Text>()!.Content = text;
        }, static (row, _) => row.Destroy(), () => _row!.Copy(_row.Parent));
        Need("OwnRank").Active = !_ranksGuilds;
        // Prefers the role's entry among the fighters, with its rank and kills. If there is none,
        // an OwnRank of 57 shows just that rank, and 0 shows the text for no rank.
        var own = battle.Fighters.Find(battle.IsOwn);
        Need<Text>("OwnRank").Content =
            own != null ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_OwnRank"), own.rank, own.killNum)
            : battle.OwnRank > 0 ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaRank"), battle.OwnRank)
            : TextManager.GetUIString("RankPanel_NoRank")!;
    }
}
