using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>Properties of a quest that only the server needs.</summary>
public sealed class QuestRule : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>The question or mini-game that the player must solve: a row of <see cref="AnswerData"/>.</summary>
    public int Game { get; set; }

    /// <summary>The equipment slot that the quest strengthens by a level; 0 for none.</summary>
    public int Strengthens { get; set; }

    /// <summary>Only counts what the player does after taking the quest.</summary>
    public bool CountsAnew { get; set; }

    /// <summary>An item that the player carries until the quest is over.</summary>
    public string Carries { get; set; } = "";

    /// <summary>The partner who joins the player afterwards: a row of the game's table of partners.</summary>
    public string Partner { get; set; } = "";

    /// <summary>The object that stands in the scene once the quest's goal is reached, by its id in the tables of NPCs.</summary>
    public string Leaves { get; set; } = "";

    /// <summary>The position of that object: x and z.</summary>
    public float[] LeavesAt { get; set; } = [];

    /// <summary>The NPC whom the player escorts, by its id in the tables of NPCs.</summary>
    public string Companion { get; set; } = "";

    /// <summary>The speed of that NPC, in metres per second.</summary>
    public float Speed { get; set; } = 3;

    /// <summary>The points of the path, x and z each. The companion appears at the first one.</summary>
    public float[][] Way { get; set; } = [];

    public Ambush[] Ambushes { get; set; } = [];

    public int GetKey() => Id;

    public void Init()
    {
        if (Companion.Length > 0 && (Way.Length < 2 || Way.Any(point => point.Length != 2)))
            throw new FormatException("Way must hold two points or more, of two numbers each.");
    }
}

/// <summary>Enemies that appear when the escort reaches a point of its path.</summary>
public sealed class Ambush
{
    public int Point { get; set; }

    [KeyOf(typeof(Monsters))] public string Config { get; set; } = "";

    public int Count { get; set; } = 1;
}

/// <summary>Only the server reads this table.</summary>
public sealed class QuestRules : TemplateDict<int, QuestRule>;
