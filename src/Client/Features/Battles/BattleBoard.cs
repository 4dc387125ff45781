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
/// What all battles share in the main window: the clock, the map with the look around, the help, the ranking, and the way out.
/// </summary>
public sealed class BattleBoard : MainBlock
{
    /// <summary>The map as small as it is here.</summary>
    private const int SmallMap = 1;

    /// <summary>What the ranking counts: the title of the column, its cell, and how much of it somebody has.</summary>
    private static readonly (string Title, string Cell, Func<CampBattleRank, int> Of)[] s_counts =
    [
        ("Title4", "RankKill", static one => one.killNum), ("Title5", "RankDie", static one => one.dieNum),
        ("Title6", "RankHelp", static one => one.helpNum), ("Title7", "RankPoint", static one => one.point),
    ];

    private MarkPainter? _marks;
    private Node? _row;
    private BigmapController? _bigmapController;
    private MapProjection? _map;
    private BattleFeature? _battle;
    private string _help = "";
    private int _page;
    private bool _ofGuilds;

    protected internal override void OnInit()
    {
        _marks = new(Need("BattleMap/View/Marks/MapMark"), Need("BattleMap/View/Marks"), isLarge: false);
        _row = Need("BattleRankRow");
        BindButton(Need<Button>("BattleMap/Open"), () => UIManager.CreatePanel<MapPanel>(), ButtonAniType.none);
        BindButton(Need<Button>("BattleScan"), BattleUnits.OnLogicScan);
        BindButton(Need<Button>("BattleHelpBtn"), ShowHelp);
        BindButton(Need<Button>("BattleRankBtn"), () =>
        {
            Cover(Need("BattleRank"));
            Ask(ofGuilds: _battle?.AskGroups != null);
        });
        BindButton(Need<Button>("OfGuilds"), () => Ask(ofGuilds: true));
        BindButton(Need<Button>("OfFighters"), () => Ask(ofGuilds: false));
        foreach (string close in (string[])["BattleHelp/Frame/CloseHelp", "BattleHelp/CloseHelp2", "BattleRank/Frame/CloseRank"])
            BindButton(Need<Button>(close), Uncover, ButtonAniType.none);
        BindButton(Need<Button>("BattleHelp/Frame/Left"), () => Turn(-1));
        BindButton(Need<Button>("BattleHelp/Frame/Right"), () => Turn(1));
    }

    /// <summary>The player reads how it went for him: nobody asks any more whether he wants to leave.</summary>
    private static bool IsTold => UIManager.HasPanel<CampBattleOverPanel>() || UIManager.HasPanel<MeleeOverPanel>();

    /// <summary>The role stands in a battle.</summary>
    /// <param name="help">Begins the texts of its pages of help: "Key1" and so on.</param>
    /// <param name="leaveQuestion">What the player is asked who wants to leave; empty lets him go at once.</param>
    internal void Begin(CRoleObject role, BattleFeature battle, string help, string leaveQuestion)
    {
        (_battle, _help) = (battle, help);
        Need("BattleRankBtn").Active = battle.AskRanking != null;
        Need("BattleRankTabs").Active = battle.AskGroups != null;
        BindText(TitleOf("Title6").GetComponent<Text>(), battle.HelpTitle);
        _ofGuilds = false;
        BindButton(Need<Button>("BattleLeave"), () =>
        {
            if (leaveQuestion.Length > 0)
                WayOut.Ask(leaveQuestion, battle.Leave, static () => !IsTold);
            else
                battle.Leave();
        });
        SetScanCD(0);
        ShowRanks(battle);
        ShowMap(role);
        BattleStart(battle);
        battle.StateChanged.Add(this, BattleStart);
        battle.Ranked.Add(this, ShowRanks);
        role.Get<BattleUnits>().ScanRests.Add(this, SetScanCD);
    }

    internal void End()
    {
        (_battle, _bigmapController) = (null, null);
        Uncover();
        CountDown.Stop(Need<Text>("BattleTime"));
        ShowCombo(0, 0);
        UIManager.HidePanel<CountDownPanel>();
    }

    /// <summary>How many the player has beaten in quick succession. The bar drains until the next one counts alone.</summary>
    public void ShowCombo(int count, double seconds)
    {
        var bar = Need<Slider>("BattleCombo/Time");
        Orrin.Engine.Tweens.Tween.Stop(bar);
        Need("BattleCombo").Active = count > 0 && seconds > 0;
        if (count == 0 || seconds <= 0)
            return;
        Need<Text>("BattleCombo/Count").Content = $"× {count}";
        int full = GameConfigManager.GetIntVal("AreaBattleComboTime");
        bar.Value = full > 0 ? Math.Min(1, (float)seconds / full) : 1;
        Orrin.Engine.Tweens.Tween.Value(bar.Value, 0, seconds, left => bar.Value = left, bar)
            .OnEnd(() => Need("BattleCombo").Active = false);
    }

    public void ShowHelp()
    {
        _page = 1;
        ShowPage();
        Cover(Need("BattleHelp"));
    }

    protected internal override bool TryClose()
    {
        if (!Need("BattleHelp").Active && !Need("BattleRank").Active)
            return false;
        Uncover();
        return true;
    }

    protected override void OnFrame() => _bigmapController?.UpdateRoleSpritePos();

    private void Cover(Node board)
    {
        board.Active = true;
        UIManager.HoldJoystick(this);
    }

    private void Uncover()
    {
        Need("BattleHelp").Active = Need("BattleRank").Active = false;
        UIManager.FreeJoystick(this);
    }

    private Node TitleOf(string column) => Need($"BattleRankTable/Titles/{column}");

    /// <summary>Asks who is the best, or which guild is.</summary>
    private void Ask(bool ofGuilds)
    {
        _ofGuilds = ofGuilds;
        Need<Button>("OfGuilds").IsChosen = ofGuilds;
        Need<Button>("OfFighters").IsChosen = !ofGuilds;
        (ofGuilds ? _battle?.AskGroups : _battle?.AskRanking)?.Invoke();
        if (_battle != null)
            ShowRanks(_battle);
    }

    private void Turn(int pages)
    {
        _page += pages;
        ShowPage();
    }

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

    /// <summary>A phase has begun, or the role has come in the middle of it.</summary>
    private void BattleStart(BattleFeature battle)
    {
        var (state, seconds) = (battle.battleState, battle.SecondsLeft);
        if (state is BattleState.BATTLE_STATE_PREPARE or BattleState.BATTLE_STATE_COUNTDOWN && seconds > 0)
            CountDownPanel.Count(seconds, state == BattleState.BATTLE_STATE_PREPARE
                ? CountDownPanel.CountDownType.battleStart
                : CountDownPanel.CountDownType.battleEnd);
        else
            UIManager.HidePanel<CountDownPanel>();
        BindText(Need<Text>("BattleState"), state == BattleState.BATTLE_STATE_PREPARE ? "CampBattle_Prepare" : "CampBattle_Start");
        CountDown.Start(Need<Text>("BattleTime"), seconds, UtilTools.TimeFormatWithoutHour);
    }

    private void SetScanCD(int second)
    {
        Need<Button>("BattleScan").Usable = second < 1;
        Need("BattleScan/CD").Active = second >= 1;
        if (second >= 1)
            CountDown.Start(Need<Text>("BattleScan/CD"), second, static left => $"{left}", () => SetScanCD(0));
    }

    private void ShowRanks(BattleFeature battle)
    {
        CampBattleRank[] ranks = [.. _ofGuilds ? battle.Groups : battle.Fighters];

        // Some battles only tell who has beaten how many.
        foreach (var (title, _, count) in s_counts)
            TitleOf(title).Active = Array.Exists(ranks, one => count(one) != 0);
        LoopScrollManager.Start(Need<RecyclingList>("BattleRanks"), ranks.Length, (row, index, _) =>
        {
            var one = ranks[index];
            bool isStranger = battle.OffersFriends && one.name != Role?.Name && Role?.Get<Friendships>().IsInFriendList(one.name) == false;
            row.Find("AddFriend")!.Active = isStranger;
            if (isStranger)
                BindButton(row.Find("AddFriend")!.GetComponent<Button>(), () => Role?.Get<Friendships>().AddFriend(one.name), coolTime: 3,
                    about: one.name);
            row.Find("Own")!.Active = _ofGuilds ? one.name == Role?.mstrGuildName : battle.IsOwn(one);
            (string Node, string Words)[] cells =
            [
                ("RankNum", $"{one.rank}"), ("RankName", Text.Escape(one.name)), ("RankGuild", Text.Escape(one.orgName)),
                .. s_counts.Select(column => (column.Cell, TitleOf(column.Title).Active ? $"{column.Of(one)}" : "")),
            ];
            foreach (var (node, words) in cells)
                row.Find(node)!.GetComponent<Text>()!.Content = words;
        }, static (row, _) => row.Destroy(), () => _row!.Copy(_row.Parent));
        Need("OwnRank").Active = !_ofGuilds;
        var own = battle.Fighters.Find(battle.IsOwn);
        Need<Text>("OwnRank").Content =
            own != null ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_OwnRank"), own.rank, own.killNum)
            : battle.OwnPlace > 0 ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaRank"), battle.OwnPlace)
            : TextManager.GetUIString("RankPanel_NoRank")!;
    }
}
