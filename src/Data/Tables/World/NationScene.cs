using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The scenes of a nation.</summary>
public class NationSceneTemplate : ITemplate<string>
{
    public string nationID { get; set; } = "";
    public List<SceneTransfer> DataList { get; set; } = [];
    public string nationName { get; set; } = "";

    public string GetKey() => nationID;
}

public class SceneTransfer
{
    [KeyOf(typeof(SceneClientData))] public int sceneID { get; set; }
    public string transferInfo { get; set; } = "";
}

[Asset("NationScene")]
public class NationSceneData : TemplateDict<string, NationSceneTemplate>
{
    /// <summary>The nation to which a scene belongs; 0 for none.</summary>
    public int GetNationIDBySceneID(int id) =>
        TemplateUtilTools.IntParse(data.FirstOrDefault(nation => nation.DataList.Exists(scene => scene.sceneID == id))?.nationID);
}
