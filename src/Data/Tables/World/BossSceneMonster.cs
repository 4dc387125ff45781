using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A monster that the map of a world boss's scene shows.</summary>
public class TplBossSceneMonster : ITemplate<string>
{
    /// <summary>Its number within the scene.</summary>
    public int NpcIndex { get; set; }
    public float PosX { get; set; }
    public float PosZ { get; set; }
    public string SpritName { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }

    public string GetKey() => $"{SceneID}_{NpcIndex}";
}

[Asset("BossSceneMonster")]
public class BossSceneMonsterData : TemplateDict<string, TplBossSceneMonster>
{
    public List<TplBossSceneMonster> GetMonsterListByScene(int sceneid) => [.. data.Where(monster => monster.SceneID == sceneid)];
}
