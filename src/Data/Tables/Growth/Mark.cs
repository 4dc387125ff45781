namespace Orrin.Data.Tables;

/// <summary>An emblem that floats beside the role. The row also holds the role's progress with it.</summary>
public class Mark : ITemplate<string>
{
    public string id { get; set; } = "";
    public string markName { get; set; } = "";

    /// <summary>The level that the role has reached.</summary>
    public int level { get; set; }
    public string model { get; set; } = "";
    public string icon { get; set; } = "";

    /// <summary>The career that has it.</summary>
    public int type { get; set; }

    /// <summary>The model's size while it follows.</summary>
    public float runScale { get; set; }
    public float Scale { get; set; }
    public string comeFrom { get; set; } = "";
    public string Effect { get; set; } = "";

    /// <summary>How long the client runs a timer for the mark's skill, in seconds. It doesn't change the skill.</summary>
    public float EffectTime { get; set; }
    public string Story { get; set; } = "";
    public string skillId { get; set; } = "";
    public string skillName { get; set; } = "";
    public string skillIcon { get; set; } = "";
    public string skillDes { get; set; } = "";
    [RunTime] public bool isHave { get; set; }

    /// <summary>Whether the player hasn't looked at it yet.</summary>
    [RunTime] public bool isNew { get; set; }

    public string GetKey() => id;

    public void Reset()
    {
        level = 1;
        isHave = false;
        isNew = false;
    }
}

[Asset("Mark")]
public class MarkData : TemplateDict<string, Mark>;
