namespace Orrin.Data.Tables;

/// <summary>What a role sees on entering a scene.</summary>
public class SceneCG : ITemplate<int>
{
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }
    [KeyOf(typeof(CGData))] public int CG { get; set; }

    /// <summary>0 shows it only the first time.</summary>
    public int IsLoop { get; set; }

    /// <summary>The place whose title card is shown instead of a cutscene.</summary>
    public string Introduce { get; set; } = "";

    public int GetKey() => SceneId;
}

[Asset("SceneCG")]
public class SceneCGData : TemplateDict<int, SceneCG>;
