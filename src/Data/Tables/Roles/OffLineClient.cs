using System.Numerics;
using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>A position in the kidnapping quest.</summary>
public class OffLineClientTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The NPC there. Those with "Offline" in their id can be kidnapped.</summary>
    public string NpcClientID { get; set; } = "";
    public int Nation { get; set; }

    /// <summary>The scene's id, or a formula for it.</summary>
    public string SceneID { get; set; } = "";
    [Derived] public Vector3 Pos { get; set; }
    [Source] public string Position { get; set; } = "";

    public int GetKey() => ID;

    public void Init() => Pos = TemplateUtilTools.ParseVector3(Position);
}

[Asset("OffLineClient")]
public class OffLineClientData : TemplateDict<int, OffLineClientTpl>
{
    private const string HostageIdPart = "Offline";
    private const int FirstNation = 1;

    /// <summary>Whom players of the first nation may kidnap.</summary>
    [NotStored] public List<OffLineClientTpl> ItemsForJH { get; } = [];

    /// <summary>Whom all other players may kidnap.</summary>
    [NotStored] public List<OffLineClientTpl> ItemsForCT { get; } = [];

    /// <summary>The positions of the quest's other stages.</summary>
    [NotStored] public List<OffLineClientTpl> ItemsForTask { get; } = [];

    public override void Init()
    {
        ItemsForJH.Clear();
        ItemsForCT.Clear();
        ItemsForTask.Clear();
        base.Init();
    }

    protected override void OnRowFinished(OffLineClientTpl row)
    {
        var list = !row.NpcClientID.Contains(HostageIdPart) ? ItemsForTask : row.Nation == FirstNation ? ItemsForJH : ItemsForCT;
        list.Add(row);
    }
}
