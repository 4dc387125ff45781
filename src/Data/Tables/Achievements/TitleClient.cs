namespace Orrin.Data.Tables;

/// <summary>A title, in an older form than <see cref="TitleList"/>.</summary>
public class TplTitle : ITemplate<int>
{
    public int id { get; set; }
    public int Type { get; set; }
    public int Value { get; set; }
    public string Name { get; set; } = "";
    public int PropPack { get; set; }
    public string GetWay { get; set; } = "";
    public int Color { get; set; }
    public string LimitTime { get; set; } = "";
    public int Power { get; set; }
    public int TitleType { get; set; }
    [RunTime] public int state { get; set; }
    [RunTime] public int isNew { get; set; }
    [RunTime] public long limitTime { get; set; }

    public int GetKey() => id;
}

/// <summary>The game doesn't load this table.</summary>
public class TitleClientData : TemplateDict<int, TplTitle>;
