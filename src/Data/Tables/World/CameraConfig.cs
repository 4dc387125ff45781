namespace Orrin.Data.Tables;

/// <summary>A setting of the camera by its name.</summary>
public class CameraConfigTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Value { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("CameraConfig")]
public class CameraConfigData : TemplateDict<string, CameraConfigTpl>;
