using Orrin.Client.App;

namespace Orrin.Client.Units;

/// <summary>Asks <see cref="ModelLoader"/> for a body that belongs to no object of the scene, and holds it.</summary>
public sealed class AssembleRoleForCustom
{
    /// <summary>1 for a man, 2 for a woman.</summary>
    public int sex = 1;

    /// <summary>The folder of the model.</summary>
    public string path = "";
    public string strModel = "";

    // What it wears: items, or names of clothes. Without, the model's own.
    public string weaponId = "";
    public string clothId = "";
    public string markerId = "";

    /// <summary>Its hands are empty.</summary>
    public bool isUnarmed;

    /// <summary>The skin of its mount.</summary>
    public string mountId = "";

    /// <summary>False for creatures, which are one whole model.</summary>
    public bool mNeedAssemble = true;

    /// <summary>Getting off the mount also lets the player's own role stand and run as usual.</summary>
    public bool bRevertRole;

    /// <summary>Each time it has been dressed: its parts are one skin then.</summary>
    public Action? combineFinished;

    /// <summary>When the body is complete, and again when another mount has come.</summary>
    public Action<AssembleRoleForCustom>? callFunc;

    // For the caller alone.
    public string uid = "";
    public int markLevel;
    public string weapenEff = "";
    public string clothEff = "";

    public Node? fbxObj { get; set; }

    public Node? markerObj { get; set; }

    /// <summary>Setting a mount seats the body on it, and null takes it off. The mount that it had goes.</summary>
    public Node? mountObject
    {
        get;
        set
        {
            if (field != null)
                ModelLoader.Dismount(this, field);
            field = value;
            if (value != null)
                ModelLoader.Seat(this, value);
        }
    }

    /// <summary>Until all content is downloaded, bodies show what they have on by themselves.</summary>
    public bool needAssemble => mNeedAssemble && DLCManager.IsClientDLCCompleted();
}
