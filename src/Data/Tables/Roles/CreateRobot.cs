namespace Orrin.Data.Tables;

/// <summary>An account for tests, with the role that it begins with.</summary>
public class CreateRobot : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string userName { get; set; } = "";
    public string password { get; set; } = "";
    public int lv { get; set; }
    public int sex { get; set; }
    public int job { get; set; }
    public int camp { get; set; }

    public string GetKey() => ID;
}

/// <summary>The game doesn't load this table.</summary>
public class CreateRobotData : TemplateDict<string, CreateRobot>;
