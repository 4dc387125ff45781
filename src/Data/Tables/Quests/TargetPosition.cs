using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>A named position in a scene, for example of an NPC to whom a quest leads.</summary>
public class TargetPosition : ITemplate<string>
{
    [Derived] public Vector3 position { get; set; }

    /// <summary>If it contains "npc", some quests let the role stop before the position.</summary>
    public string id { get; set; } = "";
    public float Sprite { get; set; }

    /// <summary>The scene's id, or a formula for it.</summary>
    public string SceneID { get; set; } = "";
    [Source] public string PosX { get; set; } = "";
    [Source] public string PosY { get; set; } = "";
    [Source] public string PosZ { get; set; } = "";

    public string GetKey() => id;

    public void Init() =>
        position = new Vector3(TemplateUtilTools.FloatParse(PosX), TemplateUtilTools.FloatParse(PosY), TemplateUtilTools.FloatParse(PosZ));
}

[Asset("TargetPosition")]
public class TargetPositionData : TemplateDict<string, TargetPosition>;
