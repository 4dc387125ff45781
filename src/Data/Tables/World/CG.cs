using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>A step of a cutscene.</summary>
public class TplCG : ITemplate<int>
{
    [Derived] public Vector3 position { get; set; }
    [Derived] public Vector3 rotation { get; set; }
    [Source] public string Position { get; set; } = "";
    [Source] public string Rotation { get; set; } = "";
    public int ID { get; set; }

    /// <summary>The sequence that it plays.</summary>
    public string Resource { get; set; } = "";
    public int ShowAll { get; set; }

    /// <summary>Not used.</summary>
    public int IsDontTweenCam { get; set; }
    [KeyOf(typeof(CGData))] public int NextCGID { get; set; }

    /// <summary>
    /// If the server names positions for a cutscene, 0 on the first step plays the first two steps there. 1 ignores the positions.
    /// </summary>
    public int IsLocal { get; set; }

    /// <summary>Not used.</summary>
    public string ChangeModel { get; set; } = "";

    /// <summary>1 on the first step darkens the screen before the cutscene.</summary>
    public int ShowFadeInOut { get; set; }

    /// <summary>1 on the first step leaves out the pause on the dark screen.</summary>
    public int IsWaitForLoad { get; set; }

    /// <summary>Not used.</summary>
    public int IsSceneCG { get; set; }

    /// <summary>1 on the first step shows the button that skips the cutscene.</summary>
    public int IsSkipCG { get; set; }

    public int GetKey() => ID;

    public TplCG At(Vector3 position)
    {
        var copy = (TplCG)MemberwiseClone();
        copy.position = position;
        return copy;
    }

    public void Init()
    {
        position = TemplateUtilTools.ParseVector3(Position);
        rotation = TemplateUtilTools.ParseVector3(Rotation);
    }
}

[Asset("CG")]
public class CGData : TemplateDict<int, TplCG>
{
    /// <summary>Adds the step and all that follow it to the list, each once.</summary>
    public List<TplCG> GetCGList(int cgID, List<TplCG> list)
    {
        var seen = new HashSet<int>();
        for (var step = Find(cgID); step is not null && seen.Add(step.ID); step = Find(step.NextCGID))
            list.Add(step);
        return list;
    }
}
