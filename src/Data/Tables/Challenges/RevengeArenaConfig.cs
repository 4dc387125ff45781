using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>The rules for challenging an enemy.</summary>
public class RevengeArenaConfig : ITemplate<int>
{
    public int ID { get; set; }
    public int MoneyNum { get; set; }
    public int ChallengeNum { get; set; }

    /// <summary>The scene and the position (x, y and z) of the stone that lists the victories.</summary>
    [Source] public string PathFindURL { get; set; } = "";
    [KeyOf(typeof(CGData))] public int CGName { get; set; }

    /// <summary>Not used.</summary>
    public float RevengeDistance { get; set; }

    /// <summary>The cutscene of a victory for the first nation and for the others, as "id:id".</summary>
    [KeyOf(typeof(CGData))] public string BeHeadCG { get; set; } = "";
    [ItemKey] public string RevengeWinReward { get; set; } = "";

    /// <summary>The seconds that the challenged player has to answer.</summary>
    public int ChallengeAnswerTime { get; set; }
    public string NeedItem { get; set; } = "";

    /// <summary>The scene's id.</summary>
    [Derived] public string targetScene { get; set; } = "";
    [Derived] public Vector3 targetPos { get; set; }

    public int GetKey() => ID;

    public void Init()
    {
        if (PathFindURL.Split(',') is not [var scene, var x, var y, var z])
            return;

        targetScene = scene;
        targetPos = new Vector3(TemplateUtilTools.FloatParse(x), TemplateUtilTools.FloatParse(y), TemplateUtilTools.FloatParse(z));
    }
}

/// <summary>Only the row 1 counts.</summary>
[Asset("RevengeArenaConfig")]
public class RevengeArenaConfigData : TemplateDict<int, RevengeArenaConfig>;
