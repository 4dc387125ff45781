using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>Somebody who has a task beside the story.</summary>
public class TaskAcceptTpl : ITemplate<string>
{
    /// <summary>He stays where he is: so does the button for it.</summary>
    [KeyOf(typeof(NpcFuncClientData))] public string NpcId { get; set; } = "";
    [KeyOf(typeof(TaskData))] public int TaskId { get; set; }
    [KeyOf(typeof(SceneClientData))] public int SceneId { get; set; }

    /// <summary>What the list says of it, and the words in which it is offered.</summary>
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
