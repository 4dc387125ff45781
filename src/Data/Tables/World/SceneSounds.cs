namespace Orrin.Data.Tables;

/// <summary>An ambient sound of a scene: a river, a market, a dog.</summary>
public class SceneSoundTpl : ITemplate<string>
{
    public string Id { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }
    [KeyOf(typeof(SoundsData))] public string Sound { get; set; } = "";

    /// <summary>Positions such as "40 236, 66 190", x and z, which form a path. The sound comes from its nearest point.</summary>
    public string Way { get; set; } = "";

    /// <summary>The approximate interval in seconds, for sounds that don't loop.</summary>
    public float Pause { get; set; }

    public string GetKey() => Id;
}

[Asset("SceneSounds")]
public class SceneSoundsData : TemplateDict<string, SceneSoundTpl>;
