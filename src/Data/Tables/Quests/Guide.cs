namespace Orrin.Data.Tables;

public class GuideStep : ITemplate<int>
{
    public int ID { get; set; }
    public int GuideID { get; set; }

    /// <summary>Its number in the guide, from 1.</summary>
    public int Step { get; set; }
    public int Type { get; set; }

    /// <summary>Where the text stands beside the node. Ignored for a text with a position of its own.</summary>
    public int Direction { get; set; }
    [TextKey] public string Contant { get; set; } = "";

    /// <summary>The window, and the path of the step's node in it. For type 1, <see cref="CallbackArgs"/> continues the path.</summary>
    public string PanelName { get; set; } = "";
    public string ComponentPath { get; set; } = "";

    /// <summary>Depends on the type of the step, for example a picture or a position.</summary>
    public string CallbackArgs { get; set; } = "";

    /// <summary>The text if <see cref="Contant"/> is empty.</summary>
    [TextKey] public string GirlText { get; set; } = "";

    /// <summary>Plays on the node.</summary>
    [KeyOf(typeof(EffectsData))] public string BtnEffect { get; set; } = "";

    /// <summary>With any text, <see cref="BtnEffect"/> is scaled to the node's size.</summary>
    public string NeedAdapt { get; set; } = "";
    public string OverByChangeScene { get; set; } = "";

    /// <summary>With any text, the guide doesn't start again when the step's window closes.</summary>
    public string DontReset { get; set; } = "";

    /// <summary>With any text, the step explains the node instead of asking for a click on it.</summary>
    public string IsIntroduce { get; set; } = "";

    /// <summary>1 blocks clicks around the node.</summary>
    public int Force { get; set; }

    /// <summary>A window that a blocking step doesn't close.</summary>
    public string NotLimitPanel { get; set; } = "";

    /// <summary>The part of the screen for <see cref="TextPosi"/>: left, bottom, right and top, from 0 to 1.</summary>
    public string Anchors { get; set; } = "";

    /// <summary>The offset of <see cref="GirlText"/> from the middle of <see cref="Anchors"/>: x, y and z.</summary>
    public string TextPosi { get; set; } = "";
    [KeyOf(typeof(SoundsData))] public string Sound { get; set; } = "";

    /// <summary>The minimum delay in seconds before it shows.</summary>
    public float Delay { get; set; }

    /// <summary>The maximum number of seconds for which the joystick is hidden.</summary>
    public float JoyHide { get; set; }

    /// <summary>The interval in seconds at which the target is highlighted again; 0 for never.</summary>
    public float RepeatGuide { get; set; }

    public int GetKey() => ID;
}

[Asset("Guide")]
public class GuideData : TemplateDict<int, GuideStep>;
