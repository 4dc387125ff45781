namespace Orrin.Data.Tables;

/// <summary>The camera's view of a role that arrives at a position.</summary>
public class CameraGotoConfig : ITemplate<string>
{
    public string id { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }

    /// <summary>x, y and z. It holds for arrivals up to two units away along x and along z.</summary>
    public string GotoPostion { get; set; } = "";
    public string CameraPosOffset { get; set; } = "";
    public string CameraRotOffset { get; set; } = "";

    public string GetKey() => id;
}

[Asset("CameraGotoConfig")]
public class CameraGotoConfigData : TemplateDict<string, CameraGotoConfig>;
