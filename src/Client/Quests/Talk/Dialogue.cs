using System.Numerics;

namespace Orrin.Client.Quests.Talk;

/// <summary>A talk that somebody wants the dialogue window to play.</summary>
public sealed class Dialogue
{
    /// <summary>Who spoke last, for a talk that doesn't say who does.</summary>
    public static string LastSpeaker { get; internal set; } = "";

    /// <summary>A row of the table of dialogues.</summary>
    public required string talkId { get; init; }

    /// <summary>Runs once, when the player has heard it or skips the rest. Not when he is taken away from it.</summary>
    public Action? callFunction { get; init; }

    /// <summary>Sounds during the whole talk; empty for a voice of the person.</summary>
    public string sound { get; init; } = "";

    /// <summary>The sentences go on by themselves, and only so.</summary>
    public bool b_Auto { get; init; }

    /// <summary>They go on by themselves, though the player may go on earlier.</summary>
    public bool b_TaskAuto { get; init; }

    /// <summary>A cutscene's words: it has the camera.</summary>
    public bool isShowCg { get; init; }

    /// <summary>Who speaks, by the id in the tables.</summary>
    public string npcId { get; init; } = "";

    /// <summary>Who stands beside.</summary>
    public string npcId2 { get; init; } = "";

    /// <summary>Where the camera stands, seen from the speaker; zero for the usual place.</summary>
    public Vector3 npcDialogPos { get; init; }
    public Vector3 npcDialogRot { get; init; }

    /// <summary>The camera goes to the speaker; otherwise it is there.</summary>
    public bool needTween { get; init; } = true;
}
