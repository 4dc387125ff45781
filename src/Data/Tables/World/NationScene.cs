using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class NationSceneTemplate : ITemplate<string>
{
    public string nationID { get; set; } = "";
    public List<SceneTransfer> DataList { get; set; } = [];
    public string nationName { get; set; } = "";

    public string GetKey() => nationID;
}

public class SceneTransfer
{
    private const int AnyScene = 0;

    [KeyOf(typeof(SceneClientData))] public int sceneID { get; set; }

    /// <summary>Not used by the game. The scenes with the price of a transfer: "101$50,0$20". 0 stands for all others.</summary>
    public string transferInfo { get; set; } = "";

    /// <summary>Whether a transfer to a scene is possible from here, and its price.</summary>
    public bool IsTargetSceneValid(int targetSceneId, out int transferPrice)
    {
        int? defaultPrice = null;
        foreach (string entry in transferInfo.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split('$') is not [var scene, var price])
            {
                LogSystem.LogWarning("transferInfo member count should be 2");
                break;
            }
            (int id, transferPrice) = (TemplateUtilTools.IntParse(scene), TemplateUtilTools.IntParse(price));
            if (id == targetSceneId)
                return true;
            if (id == AnyScene)
                defaultPrice = transferPrice;
        }
        transferPrice = defaultPrice ?? 0;
        return defaultPrice is not null;
    }
}

[Asset("NationScene")]
public class NationSceneData : TemplateDict<string, NationSceneTemplate>
{
    /// <summary>The nation to which a scene belongs; 0 for none.</summary>
    public int GetNationIDBySceneID(int id) =>
        TemplateUtilTools.IntParse(data.FirstOrDefault(nation => nation.DataList.Exists(scene => scene.sceneID == id))?.nationID);
}
