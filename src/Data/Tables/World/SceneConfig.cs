using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>The camera, the map and the music of a scene, by the scene's resource.</summary>
public class SceneConfig : ITemplate<string>
{
    private const int DefaultFarClipPlane = 250;

    public string strID { get; set; } = "";

    /// <summary>Not used.</summary>
    public float fRotate { get; set; }

    /// <summary>The camera's initial offset from the role as "x,y,z". Only the distance is taken from it.</summary>
    public string OffsetPosSet { get; set; } = "";

    /// <summary>The camera's initial rotation relative to the role's, as "x,y,z" in degrees.</summary>
    public string OffsetRotSet { get; set; } = "";

    /// <summary>Not used, nor is <see cref="FarClipPlane"/>.</summary>
    public int farClipPlane { get; set; }

    /// <summary>1 if the player may also tilt and zoom the camera, not only turn it.</summary>
    public int CameraView { get; set; }
    [KeyOf(typeof(SoundsData))] public string strBgMusic { get; set; } = "";

    /// <summary>The camera's field of view in degrees.</summary>
    public int iViewField { get; set; }

    /// <summary>Not used.</summary>
    public string strBornEffect { get; set; } = "";

    /// <summary>The origin of the grid by which the server may give positions.</summary>
    [Derived] public Vector3 GSP { get; set; }

    /// <summary>The same as "x,y,z".</summary>
    [Source] public string GSPSet { get; set; } = "";

    /// <summary>The columns of that grid.</summary>
    public int iGWC { get; set; }

    /// <summary>Its rows.</summary>
    public int iGHC { get; set; }

    /// <summary>The ground, by which footsteps sound: "grass", "stone" …</summary>
    public string strSceneType { get; set; } = "";

    /// <summary>By how many degrees the scene's maps are turned.</summary>
    public float rotate { get; set; }

    /// <summary>Not used, like the next three.</summary>
    public float offsetForward { get; set; }
    public float minMoveSpeed { get; set; }
    public float maxMoveSpeed { get; set; }
    public float smoothTime { get; set; }

    public float FarClipPlane => farClipPlane == 0 ? DefaultFarClipPlane : farClipPlane;
    public Vector3 OffsetPos => TemplateUtilTools.ParseVector3(OffsetPosSet);
    public Vector3 OffsetRot => TemplateUtilTools.ParseVector3(OffsetRotSet);

    public string GetKey() => strID;

    public void Init() => GSP = TemplateUtilTools.ParseVector3(GSPSet);
}

[Asset("SceneConfig")]
public class SceneConfigData : TemplateDict<string, SceneConfig>;
