using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>The actors and props of a cutscene.</summary>
public sealed class USeqDynamicUnits : Component
{
    public List<USeqDynamicUnit> mDynamicUnitList { get; set; } = [];

    /// <summary>Props that another node of the cutscene carries, each as the path of that node and the prop's name.</summary>
    public List<string> childObjs { get; set; } = [];

    /// <summary>Props that depend on the role's career and gender.</summary>
    public List<USeqChildUnit> childMObjs { get; set; } = [];

    public enum CGUnitType
    {
        None = 0,

        /// <summary>The player's role as it is dressed.</summary>
        MainRole = 1,

        /// <summary>The character in <see cref="CutsceneGuest"/>.</summary>
        Npc = 2,
        Escort = 3,

        /// <summary>The model in <see cref="USeqDynamicUnit.modelPath"/>.</summary>
        StaticNpc = 4,
        Master = 5,
        Apprentice = 6,

        /// <summary>The role's next opponent in the tower.</summary>
        Monster = 7,
    }
}

/// <summary>An actor and its position.</summary>
public sealed class USeqDynamicUnit
{
    public USeqDynamicUnits.CGUnitType unitType { get; set; }

    /// <summary>Animator controllers for the three careers. Without one the model keeps its own.</summary>
    public string[] animationControlMale { get; set; } = [];

    public string[] animationControlFemale { get; set; } = [];

    /// <summary>The name by which the cutscene's clip moves the actor.</summary>
    public string unitName { get; set; } = "";

    // Relative to the cutscene's node. The height follows the ground.
    public Vector3 unitPos { get; set; }
    public Vector3 unitEulerAngles { get; set; }

    /// <summary>Ignored for actors that look like a player.</summary>
    public Vector3 unitScale { get; set; } = Vector3.One;

    public bool needHeadName { get; set; }

    /// <summary>The position of the name; zero keeps that of the model's head.</summary>
    public Vector3 headNamePoint { get; set; }

    /// <summary>
    /// For <see cref="USeqDynamicUnits.CGUnitType.StaticNpc"/>: the name of a cutscene model, or the full path of any other.
    /// </summary>
    public string modelPath { get; set; } = "";
}

/// <summary>A prop that looks different for each career and gender.</summary>
public sealed class USeqChildUnit
{
    /// <summary>The path of the node that carries the prop, and the prop's name.</summary>
    public string path { get; set; } = "";

    public Vector3 childPos { get; set; }

    public string[] childMale { get; set; } = [];

    public string[] childFemale { get; set; } = [];
}
