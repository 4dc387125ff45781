using System.Numerics;
using Orrin.Client.Features.GuildWar;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>A short message in a fight against another guild.</summary>
/// <param name="template">A node with a text.</param>
public abstract class CrossTextPrompt(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0)
    {
        if (strObj is not string { Length: > 0 } text || go.OrNull() is not { } node)
            return;
        node.GetComponent<Text>()!.Content = text;
        node.LocalPosition = v1;
        node.Active = true;
        point = Now;
    }
}

/// <summary>Says who has defeated whom.</summary>
public sealed class CrossBuildingPrompt(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>About points that the player has won.</summary>
public sealed class CrossScoreAndExpPromptObject(Node? template, float duration) : CrossTextPrompt(template, duration);

/// <summary>A placeholder for a line of chat. It shows nothing.</summary>
public sealed class CrossChatPromptObject(Node? template, float duration) : APromptObject(template, duration)
{
    public override void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0) { }
}

/// <summary>Who has defeated whom.</summary>
public sealed record CrossKillPrompt(GVGKillPrompts type, CrossKillPromptObject killObject, CrossKillPromptObject killedObject);

/// <summary>The winner or the loser.</summary>
/// <param name="name">The name of a player, or the key of a name for anything else.</param>
public sealed record CrossKillPromptObject(GCFObjTypes type, int camp, string name);
