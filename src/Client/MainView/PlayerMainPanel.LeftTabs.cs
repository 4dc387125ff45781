using System.Numerics;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

// The column at the left: quests, the team, and the pages that belong to some scenes.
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

    /// <summary>Told whether the column is about to fold away.</summary>
    public readonly Dictionary<string, Action<bool>> LeftModuleActions = [];

    /// <summary>The tabs by <see cref="EnumLeftFunc"/>.</summary>
    public ToggleTab[] leftTabs = [];

    /// <summary>Each chooses its tab, as a press on it would.</summary>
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

    /// <summary>Folds the column away or brings it back.</summary>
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

    /// <summary>Shows the quests, as long as they aren't there yet: a second press on their tab would open their window.</summary>
    internal void ChooseQuests()
    {
        if (selected != EnumLeftFunc.Task)
            leftTabFunc[(int)EnumLeftFunc.Task]();
    }

    /// <summary>A second press on quests or team opens their windows; who has no team gets there at once.</summary>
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
