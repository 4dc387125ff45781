namespace Orrin.Data.Tables;

/// <summary>A skin that a mount can wear.</summary>
public class MountSkinClientTpl : ITemplate<string>
{
    public string id { get; set; } = "";
    [KeyOf(typeof(MountClientData))] public string mountID { get; set; } = "";
    public string name { get; set; } = "";
    public string skinDesc { get; set; } = "";

    /// <summary>What owning the skin grants.</summary>
    [KeyOf(typeof(MountAttributePackData))] public int addPackge { get; set; }

    /// <summary>More that owning it grants.</summary>
    [KeyOf(typeof(MountAttributePackData))] public int actAddPackge { get; set; }
    public string Photo { get; set; } = "";
    public string model { get; set; } = "";
    public int speedAdd { get; set; }

    /// <summary>1 shows a button that buys the item for unlocking the skin.</summary>
    public int OnKeyBuy { get; set; }
    public float posX { get; set; }
    public float posY { get; set; }
    public float posZ { get; set; }
    public float rotate { get; set; }
    public float scale { get; set; }
    public float infoScale { get; set; }
    public string getLinkDes { get; set; } = "";
    public string uiSound { get; set; } = "";
    public float mountHight { get; set; }
    public int actionID { get; set; }
    public int source { get; set; }
    public int GetPath { get; set; }
    public string Effects { get; set; } = "";

    /// <summary>The wardrobe's camera: three numbers each, and one for <see cref="CameraOffset"/>.</summary>
    public string CameraPosition { get; set; } = "";
    public string CameraRotate { get; set; } = "";
    public string CameraCOffset { get; set; } = "";
    public string CameraOffset { get; set; } = "";
    public int ColorLevel { get; set; }

    public string GetKey() => id;
}

[Asset("MountSkinClient")]
public class MountSkinClientData : TemplateDict<string, MountSkinClientTpl>
{
    public MountSkinClientTpl? GetMountSkinClient(string id) => Find(id);

    public MountSkinClientTpl[] GetMountSkinClients() => GetAll();
}
