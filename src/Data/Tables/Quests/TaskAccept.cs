using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>Where a main task is taken.</summary>
public class TaskAcceptTpl : ITemplate<string>
{
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string NpcId { get; set; } = "";
    [KeyOf(typeof(TaskData))] public int TaskId { get; set; }
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }

    /// <summary>x, y and z.</summary>
    public string Pos { get; set; } = "";
    [Derived] public Vector3 NpcPos { get; set; }

    public string GetKey() => NpcId;

    public void Init() => NpcPos = TemplateUtilTools.ParseVector3(Pos);
}

[Asset("TaskAccept")]
public class TaskAcceptData : TemplateDict<string, TaskAcceptTpl>;
