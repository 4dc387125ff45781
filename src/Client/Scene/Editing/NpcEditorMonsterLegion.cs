using System.Numerics;

namespace Orrin.Client.Scene.Editing;

/// <summary>
/// A group of monsters in the map editor: where it is triggered, and where its waves appear. Its squads are its children.
/// </summary>
public sealed class NpcEditorMonsterLegion : Component
{
    private const string NamePrefix = "Legion";

    /// <summary>0: the monsters appear in the ring around the legion; 1: around the positions of its elites.</summary>
    public byte createType;

    /// <summary>The distance at which a player triggers the legion.</summary>
    public float springRange;

    // The ring in which monsters appear.
    public float maxScope;
    public float minScope;

    /// <summary>1 if the legion is removed after its last wave.</summary>
    public byte isDestroy;
    public byte sceneAction;

    public int legionID => int.Parse(Node.Name[NamePrefix.Length..]);

    /// <summary>The number of waves.</summary>
    public byte ToalStep => (byte)Node.ChildCount;

    /// <summary>The label in the editor.</summary>
    public string text => string.Join('\n', Enumerable.Range(0, Node.ChildCount).Select(i => Node.GetChild(i).Name).Prepend(Node.Name));

    public static NpcEditorMonsterLegion create(
        int legionID, float outterRadius, float innerRadius, float detectionRange, byte createType, byte autoDestroy, byte sceneAction)
    {
        var legion = new Node(NamePrefix + legionID).AddComponent<NpcEditorMonsterLegion>();
        (legion.maxScope, legion.minScope, legion.springRange) = (outterRadius, innerRadius, detectionRange);
        (legion.createType, legion.isDestroy, legion.sceneAction) = (createType, autoDestroy, sceneAction);
        return legion;
    }

    /// <param name="positionList">The exact positions of the monsters; their height is the squad's.</param>
    public NpcEditorMonsterSquad AddSquad(
        int squadID, string monsterID, int amount, float monsterRefreshTime, int step, int limit, string description,
        IReadOnlyList<Vector3> positionList) =>
        NpcEditorMonsterSquad.create(squadID, monsterID, amount, monsterRefreshTime, step, limit, description, positionList, Node);
}
