using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>What the server alone knows of a quest.</summary>
public sealed class QuestRule : ITemplate<int>
{
    /// <summary>The quest.</summary>
    public int Id { get; set; }

    /// <summary>The question or game that it asks: a row of the game's table of answers.</summary>
    public int Game { get; set; }

    /// <summary>Its deed makes what the player wears there a level stronger; 0 for none.</summary>
    public int Strengthens { get; set; }

    /// <summary>Only what is done from its beginning on counts, not what somebody has done before.</summary>
    public bool CountsAnew { get; set; }

    /// <summary>The thing that its giver hands to the player, who has it until the quest is over.</summary>
    public string Carries { get; set; } = "";

    /// <summary>Who joins the player after it: a row of the game's table of partners.</summary>
    public string Partner { get; set; } = "";

    /// <summary>What stands there afterwards, by its id in the tables of NPCs, and where: x and z.</summary>
    public string Leaves { get; set; } = "";

    public float[] LeavesAt { get; set; } = [];

    /// <summary>With whom the player walks, by his id in the tables of NPCs.</summary>
    public string Companion { get; set; } = "";

    /// <summary>Metres a second.</summary>
    public float Speed { get; set; } = 3;

    /// <summary>The points x and z of the way, the place where he waits first.</summary>
    public float[][] Way { get; set; } = [];

    /// <summary>Who lies in wait at which of them.</summary>
    public Ambush[] Ambushes { get; set; } = [];

    public int GetKey() => Id;

    public void Init()
    {
        if (Companion.Length > 0 && (Way.Length < 2 || Way.Any(point => point.Length != 2)))
            throw new FormatException("Way must hold two points or more, of two numbers each.");
    }
}

/// <summary>Enemies who wait for a convoy.</summary>
public sealed class Ambush
{
    public int Point { get; set; }

    [KeyOf(typeof(Monsters))] public string Config { get; set; } = "";

    public int Count { get; set; } = 1;
}

/// <summary>Only the server reads this table.</summary>
public sealed class QuestRules : TemplateDict<int, QuestRule>;
