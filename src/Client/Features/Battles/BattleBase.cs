using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Engine.Windows.Styles;
using static Orrin.Data.Protocol.MessageDefine;
using EnumLeftFunc = Orrin.Client.MainView.PlayerMainPanel.EnumLeftFunc;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The main window in a kind of battle: the <see cref="BattleBoard"/>, a page of its own at the left, and whatever else it needs.
/// </summary>
public abstract class BattleBase(MainMode mode, EnumLeftFunc page) : ModeBlock(mode)
{
    /// <summary>So far before a building there is room for a ram.</summary>
    internal const float BeforeWalls = 5.5f;

    /// <summary>So far before supplies the role can take them, and doesn't stand in them.</summary>
    protected const float BeforeSupplies = 3;

    /// <summary>What leads out of the battle, or has no place in it.</summary>
    [NodeName]
    private static readonly string[] s_hidden =
        ["map", "HideRightTop", "HideTop", "FuncPreBtn", "ride", "SelectPlayer", "TaskTab", "GroupTab"];

    /// <summary>The battle in which the role stands.</summary>
    [NotNull]
    protected BattleFeature? Battle { get; private set; }

    /// <summary>Begins the texts of its pages of help: "Key1" and so on.</summary>
    protected abstract string HelpKey { get; }

    /// <summary>What the player is asked who wants to leave; empty lets him go at once.</summary>
    protected virtual string LeaveQuestion => "";

    protected BattleBoard Board => Node.GetComponent<BattleBoard>()!;

    /// <summary>The colours of the sides 1 and 2, as those of their forts.</summary>
    internal static Color ColorOf(int side) => side switch { 1 => Palette.Vermilion, 2 => new(0.3f, 0.52f, 0.78f), _ => Palette.PaperDim };

    protected abstract BattleFeature Find(CRoleObject role);

    /// <summary>Shows what the battle has of its own, and follows it.</summary>
    protected abstract void OnSubOpen(CRoleObject role);

    /// <summary>Ends what that has begun.</summary>
    protected virtual void OnSubClose() { }

    /// <summary>
    /// Whether the player has never been there; asked once, since he has then. Otherwise its help only comes when somebody asks for it.
    /// </summary>
    protected virtual bool TakeFirstTime() => false;

    protected internal sealed override void Enter(CRoleObject role, MainMode mode)
    {
        Battle = Find(role);
        Hide([.. s_hidden.Select(Need)]);
        HideNews();
        Show(Need("Battle"));
        SetleftTabFunc(page);
        Board.Begin(role, Battle, HelpKey, LeaveQuestion);
        OnSubOpen(role);
        if (TakeFirstTime())
            Board.ShowHelp();
    }

    protected sealed override void Exit()
    {
        Board.End();
        OnSubClose();
    }

    /// <summary>Shows the tab of a page at the left, and the page.</summary>
    protected void SetleftTabFunc(EnumLeftFunc chosen)
    {
        var window = Node.GetComponent<PlayerMainPanel>()!;
        Show(window.leftTabs[(int)chosen].m_TabBtn!.Node);
        window.leftTabFunc[(int)chosen]();
    }

    /// <summary>What a side has, in the node "BattleSides".</summary>
    /// <param name="note">Stands below the name, with the icon beside it.</param>
    protected void ShowSide(int side, string name, int points, string note, string icon = "team")
    {
        string block = $"BattleSides/Side{side}";
        Need<Text>($"{block}/Name").Content = Text.Escape(name);
        Need<Text>($"{block}/Points").Content = $"{points:N0}";
        Need<Text>($"{block}/Note").Content = Text.Escape(note);
        Need<UISprite>($"{block}/Icon").spriteName = icon;
        Need($"{block}/Icon").Active = note.Length > 0;
    }

    /// <summary>
    /// Walks to one of the places that a constant lists, and fights there. Before the battle begins nobody gets that far.
    /// </summary>
    protected void BattleFindPath(string key)
    {
        string[] places = GameConfigManager.GetStrVal(key).Split(';', StringSplitOptions.RemoveEmptyEntries);
        if (IsOpen() && places.Length > 0 && UtilTools.TryParseVector3(places[Random.Shared.Next(places.Length)], out var place))
            Walks.PathFinding(place, fights: true);
    }

    /// <summary>Walks to a building and fights there.</summary>
    protected void RePathfing(BattleBuilding building)
    {
        if (IsOpen())
            Walks.PathFinding(building.NpcID, BeforeWalls);
    }

    /// <summary>Lets a place shine on the maps for a while, since an order speaks of it.</summary>
    /// <param name="words">What is to be done there.</param>
    internal static void ShowCommandPos(CRoleObject role, Vector3 place, string words = "") =>
        role.Get<MapMarks>().Show("order", [new(place, "", words, Glows: true)], GameConfigManager.GetIntVal("BattleCommandEffTime"));

    private bool IsOpen()
    {
        if (Battle.battleState != BattleState.BATTLE_STATE_PREPARE)
            return true;
        Tell("CampBattle_PathTip");
        return false;
    }
}

/// <summary>The main window in the battle that this feature of the role knows.</summary>
public abstract class BattleBase<TBattle>(MainMode mode, EnumLeftFunc page) : BattleBase(mode, page) where TBattle : BattleFeature
{
    protected new TBattle Battle => (TBattle)base.Battle;

    protected sealed override BattleFeature Find(CRoleObject role) => role.Get<TBattle>();
}
