using System.Numerics;

namespace Orrin.Client.Quests.Talk;

/// <summary>A dialogue for <see cref="TaskDialoguePanel"/>.</summary>
public sealed class Dialogue
{
    /// <summary>Also speaks in a dialogue that the server orders, since the order names no speaker.</summary>
    public static string LastSpeaker { get; internal set; } = "";

    /// <summary>The id in the table of dialogues.</summary>
    public required string talkId { get; init; }

    /// <summary>Called once, when the dialogue ends or is skipped. Not if it is interrupted.</summary>
    public Action? callFunction { get; init; }

    /// <summary>Played at the start; empty for a random voice of the speaker. Not used in cutscenes.</summary>
    public string sound { get; init; } = "";

    /// <summary>Whether the sentences advance automatically, and not by a click.</summary>
    public bool b_Auto { get; init; }

    /// <summary>Whether the sentences advance automatically, but also by a click.</summary>
    public bool b_TaskAuto { get; init; }

    /// <summary>Whether the dialogue belongs to a cutscene, which controls the camera.</summary>
    public bool isShowCg { get; init; }

    /// <summary>The speaker's id in the tables.</summary>
    public string npcId { get; init; } = "";

    /// <summary>The id of a second NPC.</summary>
    public string npcId2 { get; init; } = "";

    /// <summary>The position of the camera relative to the speaker; zero for the default.</summary>
    public Vector3 npcDialogPos { get; init; }
    public Vector3 npcDialogRot { get; init; }

    /// <summary>Whether the camera moves to show the speaker.</summary>
    public bool needTween { get; init; } = true;
}
