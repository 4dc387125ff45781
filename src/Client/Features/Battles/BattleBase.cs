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

/// <summary>The main window in a kind of battle: the <see cref="BattleBoard"/>, a page at the left, and the battle's own parts.</summary>
public abstract class BattleBase(MainMode mode, EnumLeftFunc page) : ModeBlock(mode)
{
    /// <summary>The role stops at this distance from a building, which leaves room for a ram.</summary>
    internal const float BuildingDistance = 5.5f;

    /// <summary>The role stops at this distance from supplies, which is near enough to take them.</summary>
    protected const float SupplyDistance = 3;

    /// <summary>Nodes that lead out of the battle or have no use in it.</summary>
    [NodeName]
    private static readonly string[] s_hidden =
        ["map", "HideRightTop", "HideTop", "FuncPreBtn", "ride", "SelectPlayer", "TaskTab", "GroupTab"];

    /// <summary>The battle in which the role is.</summary>
    [NotNull]
    protected BattleFeature? Battle { get; private set; }

    /// <summary>The keys of its help pages start with this. The number of the page follows, from 1.</summary>
    protected abstract string HelpKey { get; }

    /// <summary>The key of the question before the player leaves. Empty leaves at once.</summary>
    protected virtual string LeaveQuestion => "";

    protected BattleBoard Board => Node.GetComponent<BattleBoard>()!;

    /// <summary>The colour of a side, or of what neither side holds.</summary>
    internal static Color ColorOf(int side) => side switch { 1 => Palette.Vermilion, 2 => new(0.3f, 0.52f, 0.78f), _ => Palette.PaperDim };

    protected abstract BattleFeature Find(CRoleObject role);

    /// <summary>Shows the battle's own parts and listens to its changes.</summary>
    protected abstract void OnSubOpen(CRoleObject role);

    /// <summary>Ends what would outlast the battle, such as timers.</summary>
    protected virtual void OnSubClose() { }

    /// <summary>
    /// Returns true on the first visit from this machine, which opens the help. Battles that don't override this never open it by
    /// themselves.
    /// </summary>
    protected virtual bool TakeFirstVisit() => false;

    protected internal sealed override void Enter(CRoleObject role, MainMode mode)
    {
        Battle = Find(role);
        Hide([.. s_hidden.Select(Need)]);
        HideNotices();
        Show(Need("Battle"));
        SetleftTabFunc(page);
        Board.Begin(role, Battle, HelpKey, LeaveQuestion);
        OnSubOpen(role);
        if (TakeFirstVisit())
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

    /// <summary>Shows a side's name, points and note in the node "BattleSides".</summary>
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
    /// Walks to one of the positions in a constant, at random, and fights there. This only works once the battle has begun.
    /// </summary>
    protected void BattleFindPath(string key)
    {
        string[] positions = GameConfigManager.GetStrVal(key).Split(';', StringSplitOptions.RemoveEmptyEntries);
        if (IsOpen() && positions.Length > 0 && UtilTools.TryParseVector3(positions[Random.Shared.Next(positions.Length)],
            out var position))
            Walks.PathFinding(position, fights: true);
    }

    /// <summary>Walks to a building and fights there, unless the battle hasn't begun.</summary>
    protected void RePathfing(BattleBuilding building)
    {
        if (IsOpen())
            Walks.PathFinding(building.NpcID, BuildingDistance);
    }

    /// <summary>Highlights a position on the maps for a while, such as that of an order.</summary>
    /// <param name="text">Its name on the large map.</param>
    internal static void ShowCommandPos(CRoleObject role, Vector3 position, string text = "") =>
        role.Get<MapMarks>().Show("order", [new(position, "", text, IsHighlighted: true)],
            GameConfigManager.GetIntVal("BattleCommandEffTime"));

    private bool IsOpen()
    {
        if (Battle.battleState != BattleState.BATTLE_STATE_PREPARE)
            return true;
        ShowTipText("CampBattle_PathTip");
        return false;
    }
}

/// <summary>The same for a battle of a known type.</summary>
public abstract class BattleBase<TBattle>(MainMode mode, EnumLeftFunc page) : BattleBase(mode, page) where TBattle : BattleFeature
{
    protected new TBattle Battle => (TBattle)base.Battle;

    protected sealed override BattleFeature Find(CRoleObject role) => role.Get<TBattle>();
}
