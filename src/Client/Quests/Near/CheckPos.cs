using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>A circular trigger area. It calls back when the role enters or leaves it.</summary>
public sealed class CheckPos
{
    public const float DefaultDistance = 5;

    /// <summary>Called when the role enters or leaves the area, and to update the area's button or action.</summary>
    public delegate void OnCheckPosFunction(CheckPos pos);

    /// <summary>The kind of the quest; not set for NPCs, rams, kegs and guides.</summary>
    public TaskType.SubType taskType { get; init; }
    public int taskId { get; init; } = -1;
    public TaskStages Stage { get; init; }

    public float distance { get; init; } = DefaultDistance;
    public Vector3 targetPos { get; init; }
    public string sceneId { get; init; } = $"{GameSceneManager.sceneID}";
    public required OnCheckPosFunction callFunction { get; init; }

    /// <summary>The item that the quest wants gathered or used there, or the place to search.</summary>
    public string ItemId { get; init; } = "";

    /// <summary>The id of the NPC or of the position.</summary>
    public string npcID { get; init; } = "";

    /// <summary>A second NPC who takes part in the dialogue.</summary>
    public string SecondNpc { get; init; } = "";

    /// <summary>Whether the area is ignored during automatic walks, so that the role doesn't talk to every NPC on its way.</summary>
    public bool WaitsForWalk { get; init; }

    /// <summary>Whether the role counts as inside.</summary>
    public bool isEnter { get; internal set; }

    /// <summary>The button that the main window shows for the NPC.</summary>
    public string btnName { get; init; } = "";
    public bool isAltarNPC { get; init; }

    /// <summary>The object id of the NPC with the button; empty if the scene itself has placed that NPC.</summary>
    public string NPCstrID { get; init; } = "";

    /// <summary>The id of the area of a ram, a keg or a guide.</summary>
    public string GuideId { get; init; } = "";

    /// <summary>Whether the height counts, too.</summary>
    public bool bCheckY { get; init; }

    /// <summary>1 or 2 if it is only for roles of that nation.</summary>
    public int nation { get; init; }

    internal bool Contains(Vector3 position)
    {
        float x = position.X - targetPos.X, z = position.Z - targetPos.Z;
        return (x * x) + (z * z) <= distance * distance && (!bCheckY || Math.Abs(position.Y - targetPos.Y) <= 1);
    }

    internal bool HasSamePurpose(CheckPos other) =>
        taskId != -1 || other.taskId != -1 ? taskId == other.taskId
        : GuideId.Length > 0 || other.GuideId.Length > 0 ? GuideId == other.GuideId
        : NPCstrID.Length > 0 ? NPCstrID == other.NPCstrID : npcID == other.npcID;
}
