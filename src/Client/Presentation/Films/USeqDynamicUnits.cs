using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>Who plays in a film, and with which things.</summary>
public sealed class USeqDynamicUnits : Component
{
    public List<USeqDynamicUnit> mDynamicUnitList { get; set; } = [];

    /// <summary>Paths of things in the film that another of its nodes carries: the path of that node, and the thing's name.</summary>
    public List<string> childObjs { get; set; } = [];

    /// <summary>Things that depend on the role's career.</summary>
    public List<USeqChildUnit> childMObjs { get; set; } = [];

    public enum CGUnitType
    {
        None = 0,

        /// <summary>The player's role as it is dressed.</summary>
        MainRole = 1,

        /// <summary>Somebody whose looks a feature has left with the role.</summary>
        Npc = 2,
        Escort = 3,

        /// <summary>A model by its name.</summary>
        StaticNpc = 4,
        Master = 5,
        Apprentice = 6,

        /// <summary>Whom the role meets next in the tower.</summary>
        Monster = 7,
    }
}

/// <summary>The place of an actor.</summary>
public sealed class USeqDynamicUnit
{
    public USeqDynamicUnits.CGUnitType unitType { get; set; }

    /// <summary>State machines of their own for the three careers; without one he keeps that of his model.</summary>
    public string[] animationControlMale { get; set; } = [];

    public string[] animationControlFemale { get; set; } = [];

    /// <summary>By which the film moves him.</summary>
    public string unitName { get; set; } = "";

    // Below the film's node. The ground lifts him.
    public Vector3 unitPos { get; set; }
    public Vector3 unitEulerAngles { get; set; }
    public Vector3 unitScale { get; set; } = Vector3.One;

    public bool needHeadName { get; set; }

    /// <summary>Nothing leaves the name where the model has its head.</summary>
    public Vector3 headNamePoint { get; set; }

    /// <summary>For <see cref="USeqDynamicUnits.CGUnitType.StaticNpc"/>: a model of films, or the whole name of any other.</summary>
    public string modelPath { get; set; } = "";
}

/// <summary>A thing that looks different for each career.</summary>
public sealed class USeqChildUnit
{
    /// <summary>The path of the node that carries it, and its name.</summary>
    public string path { get; set; } = "";

    public Vector3 childPos { get; set; }

    public string[] childMale { get; set; } = [];

    public string[] childFemale { get; set; } = [];
}
