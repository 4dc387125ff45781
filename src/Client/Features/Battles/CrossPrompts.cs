using System.Numerics;
using Orrin.Client.Features.GuildWar;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>A passing remark of a fight against another guild or server: words that show for a while where they are put.</summary>
/// <param name="template">A text.</param>
public abstract class CrossTextPrompt(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0)
    {
        if (strObj is not string { Length: > 0 } words || go.OrNull() is not { } node)
            return;
        node.GetComponent<Text>()!.Content = words;
        node.LocalPosition = v1;
        node.Active = true;
        point = Now;
    }
}

/// <summary>Of somebody who has fallen, or of a building.</summary>
public sealed class CrossBuildingPrompt(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>Of points that the player has won.</summary>
public sealed class CrossScoreAndExpPromptObject(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>Keeps the place of a line of chat, which is written elsewhere.</summary>
public sealed class CrossChatPromptObject(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0) { }
}

/// <summary>Who has beaten whom.</summary>
public sealed record CrossKillPrompt(GVGKillPrompts type, CrossKillPromptObject killObject, CrossKillPromptObject killedObject);

/// <summary>One side of it.</summary>
/// <param name="name">For what isn't a fighter, the key of its name.</param>
public sealed record CrossKillPromptObject(GCFObjTypes type, int camp, string name);
