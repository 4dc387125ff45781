using System.Numerics;
using Orrin.Client.Features.GuildWar;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>A passing remark of a battle against another server: words that show for a while where they are put.</summary>
public abstract class CrossTextPrompt(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0)
    {
        if (strObj is not string { Length: > 0 } || go.OrNull() is not { } node)
            return;
        node.LocalPosition = v1;
        node.Active = true;
        point = Now;
    }
}

/// <summary>Of a building.</summary>
public sealed class CrossBuildingPrompt(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>Of points that the player has won.</summary>
public sealed class CrossScoreAndExpPromptObject(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>Keeps the place of a line of chat, which is written elsewhere.</summary>
public sealed class CrossChatPromptObject(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0) { }
}

/// <summary>Who has killed whom.</summary>
public sealed class CrossKillPrompt
{
    public GVGKillPrompts type { get; set; }

    public CrossKillPromptObject killObject { get; set; } = new();

    public CrossKillPromptObject killedObject { get; set; } = new();
}

/// <summary>One side of it.</summary>
public sealed class CrossKillPromptObject
{
    public GCFObjTypes type { get; set; }

    public int camp { get; set; }

    public string name { get; set; } = "";
}
