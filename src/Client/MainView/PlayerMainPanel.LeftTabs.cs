using System.Numerics;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

// The column at the left, with tabs for the quests, the team and certain kinds of scenes.
public partial class PlayerMainPanel
{
    private const double FoldSeconds = 0.2;

    /// <summary>In the order of <see cref="EnumLeftFunc"/>.</summary>
    private static readonly (string Tab, string Page)[] s_tabs =
    [
        ("TaskTab", "TaskMoudle"), ("GroupTab", "GroupMoudle"), ("BorderTab", "BorderMoudle"), ("PlunderBattleTab", "PlunderBattleMoudle"),
        ("AreaBattleTab", "AreaBattleMoudle"), ("BorderBattleTab", "BorderBattleMoudle"), ("GuildTab", "GuildMoudle"),
        ("PracticeBossTab", "PracticeBossModule"), ("WorldBossTab", "WorldBossMoudle"), ("AsuraTab", "AsuraBattleMoudle"),
        ("NightCityTab", "NightCityMoudle"), ("MeleeBattleTab", "MeleeBattleMoudle"), ("CrossBattleTab", "CampBattleMoudle"),
    ];

    /// <summary>Called with true before the column is folded, and with false before it is unfolded.</summary>
    public readonly Dictionary<string, Action<bool>> LeftModuleActions = [];

    /// <summary>The tabs by <see cref="EnumLeftFunc"/>.</summary>
    public ToggleTab[] leftTabs = [];

    /// <summary>Actions that choose a tab as a click would.</summary>
    public List<Action> leftTabFunc = [];

    public EnumLeftFunc selected { get; private set; } = EnumLeftFunc.None;

    private bool _isLeftOpen = true;

    public enum EnumLeftFunc
    {
        Task = 0,
        Team = 1,
        Border = 2,
        PlunderBattle = 3,
        AreaBattle = 4,
        BorderBattle = 5,
        Guild = 6,
        PracticeBoss = 7,
        WorldBoss = 8,
        AsuraBattle = 9,
        NightCity = 10,
        MeleeBattle = 11,
        CrossBattle = 12,
        None = 13,
    }

    /// <summary>Folds or unfolds the column.</summary>
    public void OnExtendBtnClick()
    {
        var arrow = Need<Button>("ExtendBtn");
        Area column = Need("LeftBtnAni").Area!, tab = arrow.Node.Area!;
        arrow.Usable = false;
        arrow.Node.Find("Icon")?.TweenScale(new Vector3(_isLeftOpen ? -1 : 1, 1, 1), FoldSeconds);
        tab.TweenAnchoredX(_isLeftOpen ? tab.Width - column.Width : 0, FoldSeconds);
        column.TweenAnchoredX(_isLeftOpen ? -column.Width - column.Node.Parent!.Area!.Width : 0, FoldSeconds).OnEnd(() =>
        {
            _isLeftOpen = !_isLeftOpen;
            arrow.Usable = true;
        });
        foreach (var action in LeftModuleActions.Values.ToArray())
            action(_isLeftOpen);
    }

    private void InitLeftBtnFunc()
    {
        leftTabs = [.. s_tabs.Select((tab, index) => new ToggleTab
        {
            m_TabBtn = Need<Button>(tab.Tab),
            m_TabText = Need<Text>($"{tab.Tab}/Text"),
            m_ActiveObj = Need($"{tab.Tab}/ActiveImage"),
            m_TabPanel = Need(tab.Page),
            m_ToggleAction = () => OnTab((EnumLeftFunc)index),
        })];
        leftTabFunc = BindTab(leftTabs);
        ChooseQuests();
        BindButton(Need<Button>("ExtendBtn"), OnExtendBtnClick, ButtonAniType.none);
        Need<ScrollRectEX>("OtherTask").verticalButtomDownAction = () =>
        {
            if (GameSceneManager.GetSceneMode() == SceneMode.Border)
                leftTabFunc[(int)EnumLeftFunc.Border]();
        };
        Need<ScrollRectEX>("BorderMoudle").verticalTopUpAction = leftTabFunc[(int)EnumLeftFunc.Task];
    }

    /// <summary>Shows the quests if they aren't shown already. A second click on their tab would open their window.</summary>
    internal void ChooseQuests()
    {
        if (selected != EnumLeftFunc.Task)
            leftTabFunc[(int)EnumLeftFunc.Task]();
    }

    /// <summary>A second click on the tab of quests or of the team opens its window. Without a team, the first click does.</summary>
    private void OnTab(EnumLeftFunc tab)
    {
        bool isAgain = selected == tab;
        selected = tab;
        if (tab == EnumLeftFunc.Task && isAgain)
            UIManager.CreatePanel<TaskPanel>();
        if (tab == EnumLeftFunc.Team && (isAgain || Role?.teamID == 0))
            OpenTeam();
    }
}
