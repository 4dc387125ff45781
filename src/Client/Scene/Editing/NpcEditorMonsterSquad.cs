using System.Numerics;

namespace Orrin.Client.Scene.Editing;

/// <summary>One wave of a legion: monsters of one kind. Its children are the positions where they appear.</summary>
public sealed class NpcEditorMonsterSquad : Component
{
    private const string Elite = "精英";

    private int _amount;

    public float refreshTime;

    /// <summary>The wave's number.</summary>
    public int step;
    public int limit;
    public string description = "";
    public string monsterID = "";
    public int squadID;

    /// <summary>Whether the monsters appear at exact positions.</summary>
    public bool positionSpecifing;

    public int amount
    {
        get => Node.ChildCount > 0 ? Node.ChildCount : _amount;
        set => _amount = value;
    }

    /// <summary>The heading in degrees.</summary>
    public float direction => Node.LocalEulerAngles.Y;

    internal static NpcEditorMonsterSquad create(
        int squadID, string monsterID, int amount, float refreshTime, int step, int limit, string description,
        IReadOnlyList<Vector3> positionList, Node parent)
    {
        var squad = new Node(monsterID, parent).AddComponent<NpcEditorMonsterSquad>();
        (squad.squadID, squad.monsterID, squad.amount, squad.refreshTime) = (squadID, monsterID, amount, refreshTime);
        (squad.step, squad.limit, squad.description, squad.positionSpecifing) = (step, limit, description, positionList.Count > 0);
        foreach (var position in positionList)
            squad.AddPosition().Node.Position = position with { Y = squad.Node.Position.Y };
        return squad;
    }

    /// <summary>With <see cref="positionSpecifing"/> there is at least one child, otherwise none.</summary>
    protected override void OnFrame()
    {
        if (positionSpecifing && Node.ChildCount == 0)
            AddPosition();
        while (!positionSpecifing && Node.ChildCount > 0)
            Node.GetChild(Node.ChildCount - 1).DestroyNow();
    }

    private OptionalPosition AddPosition()
    {
        var position = new Node("Optional Positioner", Node).AddComponent<OptionalPosition>();
        position.isElite = description.Contains(Elite, StringComparison.Ordinal);
        return position;
    }
}

/// <summary>An exact position where a monster of a squad appears.</summary>
public sealed class OptionalPosition : Component
{
    public bool isElite;
}
