using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>An activity. Its id is its <see cref="ActivityKind"/>.</summary>
public class Activity : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>1 asks for a nation.</summary>
    public int NeedCamp { get; set; }

    /// <summary>Shown in the calendar in place of its start times, unless it is empty.</summary>
    public string CalendarTime { get; set; } = "";
    [TextKey] public string ActivityTitle { get; set; } = "";
    public string Icon { get; set; } = "";
    [TextKey] public string ActivityDesc { get; set; } = "";
    [TextKey] public string ActivityRule { get; set; } = "";
    [TextKey] public string ActivitySimpleRule { get; set; } = "";

    /// <summary>1 asks for a guild.</summary>
    public int IsNeedOrg { get; set; }
    [ItemKey] public string Award { get; set; } = "";

    /// <summary>Where it leads: "1:" and a window, or "2:scene|x,y,z", with ";" between the nations.</summary>
    public string Param { get; set; } = "";
    public int LimitLevel { get; set; }

    /// <summary>How many stars its description shows, from 0 to 5.</summary>
    public int Index { get; set; }

    /// <summary>The text that tells the opening time.</summary>
    [TextKey] public string OpenTime { get; set; } = "";

    /// <summary>
    /// Only for the battle at the border: the interval in minutes at which it starts, also outside the hours in
    /// <see cref="ActivityTimeDownData"/>.
    /// </summary>
    public int Every { get; set; }

    /// <summary>1 is recommended, 3 is for teams. 2 has fixed hours: those in <see cref="ActivityTimeDownData"/>.</summary>
    public int SubType { get; set; }

    /// <summary>The function that opens it to the player.</summary>
    public int FuncType { get; set; }
    [Derived] public int type { get; set; }
    [Derived] public string sceneId { get; set; } = "";
    [Derived] public Vector3 pos { get; set; }

    public int GetKey() => ID;

    public void Init()
    {
        string[] parts = Param.Split(':');
        type = TemplateUtilTools.IntParse(parts[0]);
        if (type != 1 && parts is [_, var target, ..] && target.Split('|') is [var scene, var position])
            (sceneId, pos) = (scene, TemplateUtilTools.ParseVector3(position));
    }
}

[Asset("Activity")]
public class ActivityData : TemplateDict<int, Activity>;
