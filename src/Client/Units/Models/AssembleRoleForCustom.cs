using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Asks <see cref="ModelLoader"/> for a body that belongs to no object of the scene.</summary>
public sealed class AssembleRoleForCustom
{
    /// <summary>1 for a man, 2 for a woman.</summary>
    public int sex = 1;

    /// <summary>The folder of the model.</summary>
    public string path = "";
    public string strModel = "";

    // What it wears; without, the model's own.
    public string weaponId = "";
    public string clothId = "";
    public string markerId = "";
    public string mountId = "";

    /// <summary>Merges the parts into one skin instead of showing them one by one.</summary>
    public bool needCombine;
    public bool mNeedAssemble = true;

    /// <summary>Getting off the mount also lets the player's own role stand and run as usual.</summary>
    public bool bRevertRole;

    /// <summary>Each time a part has got its material.</summary>
    public Action? loadCompleteCallBack;

    /// <summary>When the parts are merged.</summary>
    public Action? combineFinished;

    /// <summary>When everything has answered, and again when something is exchanged.</summary>
    public Action<AssembleRoleForCustom>? callFunc;

    // For the caller alone.
    public string uid = "";
    public string headId = "";
    public int markLevel;
    public string weapenEff = "";
    public string clothEff = "";
    public bool isChangeShader;
    public string shaderName = "";
    public Node? parent;

    public Node? fbxObj { get; set; }

    public Node? markerObj { get; set; }

    public Node? mountObject { get; set; }
}
