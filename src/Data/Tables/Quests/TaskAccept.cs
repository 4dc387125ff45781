using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>An NPC who offers a quest.</summary>
public class TaskAcceptTpl : ITemplate<string>
{
    /// <summary>The NPC must not move, because the role is led to <see cref="Pos"/>.</summary>
    [KeyOf(typeof(NpcFuncClientData))] public string NpcId { get; set; } = "";
    [KeyOf(typeof(TaskData))] public int TaskId { get; set; }
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }

    /// <summary>Its texts in the quest list and in the offer.</summary>
    [RunTime, TextKey] public string Texts { get; set; } = "";

    /// <summary>x, y and z.</summary>
    public string Pos { get; set; } = "";
    [Derived] public Vector3 NpcPos { get; set; }

    public string GetKey() => NpcId;

    public void Init()
    {
        NpcPos = TemplateUtilTools.ParseVector3(Pos);
        Texts = $"TaskAccept_{NpcId},TaskAcceptTips_{NpcId}";
    }
}

[Asset("TaskAccept")]
public class TaskAcceptData : TemplateDict<string, TaskAcceptTpl>;
