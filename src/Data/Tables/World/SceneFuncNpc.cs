namespace Orrin.Data.Tables;

/// <summary>An NPC that the client itself places in a scene.</summary>
public class TplSceneFuncNpc : ITemplate<int>
{
    public int No { get; set; }
    public float x { get; set; }
    public float y { get; set; }
    public float z { get; set; }

    /// <summary>The direction in which it looks, in radians.</summary>
    public float ay { get; set; }
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string id { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }

    public int GetKey() => No;
}

[Asset("SceneFuncNpc")]
public class SceneFuncNpcData : TemplateDict<int, TplSceneFuncNpc>
{
    private readonly Dictionary<int, List<TplSceneFuncNpc>> _npcsByScene = [];

    public override void Init()
    {
        _npcsByScene.Clear();
        base.Init();
    }

    /// <summary>The NPCs of a scene, or null when it has none.</summary>
    public List<TplSceneFuncNpc>? GetSceneFuncNpcList(int sceneID) => _npcsByScene.GetValueOrDefault(sceneID);

    protected override void OnRowFinished(TplSceneFuncNpc row)
    {
        if (!_npcsByScene.TryGetValue(row.SceneID, out var npcs))
            _npcsByScene.Add(row.SceneID, npcs = []);
        npcs.Add(row);
    }
}
