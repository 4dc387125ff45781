namespace Orrin.Data.Tables;

/// <summary>What is heard in a scene by itself: a river, a market, a dog.</summary>
public class SceneSoundTpl : ITemplate<string>
{
    public string Id { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }
    [KeyOf(typeof(SoundsData))] public string Sound { get; set; } = "";

    /// <summary>Places such as "40 236, 66 190", x and z. It comes from the nearest point between them.</summary>
    public string Way { get; set; } = "";

    /// <summary>Seconds until it is heard again, more or less; for sounds that don't last.</summary>
    public float Pause { get; set; }

    public string GetKey() => Id;
}

[Asset("SceneSounds")]
public class SceneSoundsData : TemplateDict<string, SceneSoundTpl>;
