using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>A circle around a place, and what happens when the role comes into it or leaves it.</summary>
public sealed class CheckPos
{
    public const float UsualDistance = 5;

    /// <summary>Told on entering and on leaving.</summary>
    public delegate void OnCheckPosFunction(CheckPos pos);

    /// <summary>Of a quest; none for people, vehicles and guides.</summary>
    public TaskType.SubType taskType { get; init; }
    public int taskId { get; init; } = -1;
    public TaskStages Stage { get; init; }

    public float distance { get; init; } = UsualDistance;
    public Vector3 targetPos { get; init; }
    public string sceneId { get; init; } = $"{GameSceneManager.sceneID}";
    public required OnCheckPosFunction callFunction { get; init; }

    /// <summary>What the quest wants to be gathered or used there.</summary>
    public string ItemId { get; init; } = "";

    /// <summary>The person's id in the tables, or the place's.</summary>
    public string npcID { get; init; } = "";

    /// <summary>Who joins in the talk.</summary>
    public string SecondNpc { get; init; } = "";

    /// <summary>Nobody is spoken to in passing: a walk that leads on goes on, and one that ends here speaks by itself.</summary>
    public bool WaitsForWalk { get; init; }

    /// <summary>The role is inside.</summary>
    public bool isEnter { get; internal set; }

    /// <summary>The button of the main window that the person offers.</summary>
    public string btnName { get; init; } = "";
    public bool isAltarNPC { get; init; }

    /// <summary>The person's identity; empty for one that the scene itself has placed.</summary>
    public string NPCstrID { get; init; } = "";

    /// <summary>Tells vehicles and guides apart.</summary>
    public string GuideId { get; init; } = "";

    /// <summary>One must be at its height, too.</summary>
    public bool bCheckY { get; init; }

    /// <summary>1 or 2 for a role of that nation alone.</summary>
    public int nation { get; init; }

    internal bool IsAround(Vector3 place)
    {
        float x = place.X - targetPos.X, z = place.Z - targetPos.Z;
        return (x * x) + (z * z) <= distance * distance && (!bCheckY || Math.Abs(place.Y - targetPos.Y) <= 1);
    }

    /// <summary>Whether another one asks for the same at the same place.</summary>
    internal bool IsSame(CheckPos other) =>
        taskId != -1 || other.taskId != -1 ? taskId == other.taskId
        : GuideId.Length > 0 || other.GuideId.Length > 0 ? GuideId == other.GuideId
        : NPCstrID.Length > 0 ? NPCstrID == other.NPCstrID : npcID == other.npcID;
}
