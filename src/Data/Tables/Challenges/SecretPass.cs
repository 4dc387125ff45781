using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>A dungeon's scene with the list of its stages, or one of these stages.</summary>
public class SecretPassTpl : ITemplate<string>
{
    /// <summary>The stages of a scene, in order; null for a stage.</summary>
    [Derived] public string[]? Pass { get; set; }

    /// <summary>Where the role goes when it reaches the stage's door.</summary>
    [Derived] public Vector3 moveToPos { get; set; }
    public string ID { get; set; } = "";

    /// <summary>The stages, between semicolons.</summary>
    [KeyOf(typeof(SecretPassData))][Source] public string oriPass { get; set; } = "";

    /// <summary>Of a scene: the effect at its closed doors.</summary>
    public string EffectPath { get; set; } = "";

    /// <summary>The circles in which auto combat pauses for a cutscene: "x,z" of each, between semicolons, and the radii.</summary>
    public string CGRectPos { get; set; } = "";
    public string CGRectSize { get; set; } = "";

    /// <summary>x and z.</summary>
    [Source] public string oriMoveToPos { get; set; } = "";

    /// <summary>x, y and z.</summary>
    public string oriEffectPos { get; set; } = "";

    /// <summary>The circle in which the role has reached the door: x and z, and the radius.</summary>
    public string DoorRectPos { get; set; } = "";
    public string DoorRectSize { get; set; } = "";
    public float EffectYRot { get; set; }
    public float EffectXScale { get; set; }

    /// <summary>The circles through which auto combat leads the role: the radii, and the positions as in <see cref="CGRectPos"/>.</summary>
    public string ArrowRectSize { get; set; } = "";
    public string ArrowGuide { get; set; } = "";
    [KeyOf(typeof(MapCollisionData))] public int MapCollisionId { get; set; }

    /// <summary>The cutscene for the circles in <see cref="CGRectPos"/>, with a step for each.</summary>
    [KeyOf(typeof(CGData))] public int CGQue { get; set; }
    public string NpcID { get; set; } = "";

    /// <summary>Milliseconds for which the monsters are delayed.</summary>
    public int CGDelay { get; set; }

    /// <summary>The dialogue that guides through the stage.</summary>
    public string SecretGuideID { get; set; } = "";
    [KeyOf(typeof(CGData))] public int BossCG { get; set; }
    [KeyOf(typeof(CGData))] public int BossDeadCG { get; set; }

    public string GetKey() => ID;

    public void Init()
    {
        if (oriPass != "")
            Pass = oriPass.Split(';');
        if (oriMoveToPos != "")
            moveToPos = oriMoveToPos.Split(',') is [var x, var z]
                ? TemplateUtilTools.ParseVector3($"{x},0,{z}")
                : throw new FormatException($"\"{oriMoveToPos}\" is no pair of coordinates.");
    }
}

[Asset("SecretPass")]
public class SecretPassData : TemplateDict<string, SecretPassTpl>;
