using Orrin.Client.App;

namespace Orrin.Client.Units;

/// <summary>Tells <see cref="ModelLoader"/> how a model looks, for example one in a window. Also holds the result.</summary>
public sealed class AssembleRoleForCustom
{
    /// <summary>1 for a man, 2 for a woman.</summary>
    public int sex = 1;

    /// <summary>The folder of the model.</summary>
    public string path = "";
    public string strModel = "";

    // Items or names of clothes. If empty, the model's own.
    public string weaponId = "";
    public string clothId = "";

    /// <summary>The appearance of its mark; empty for none.</summary>
    public string markerId = "";

    /// <summary>Removes the weapon.</summary>
    public bool isUnarmed;

    /// <summary>The skin of its mount.</summary>
    public string mountId = "";

    /// <summary>Whether loading the model also adds its clothes, weapon, mark and mount.</summary>
    public bool mNeedAssemble = true;

    /// <summary>Dismounting also resets the idle and run animations of the player's role.</summary>
    public bool bRevertRole;

    /// <summary>Called each time its parts have been merged into one mesh.</summary>
    public Action? combineFinished;

    /// <summary>Called when the model is complete, and again each time it has been put on a mount.</summary>
    public Action<AssembleRoleForCustom>? callFunc;

    // Only for the caller's use.
    public string uid = "";
    public int markLevel;
    public string weapenEff = "";
    public string clothEff = "";

    public Node? fbxObj { get; set; }

    public Node? markerObj { get; set; }

    /// <summary>Setting a mount puts the model on it; null dismounts. The previous mount is destroyed.</summary>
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

    /// <summary>Until all content is downloaded, models keep their own clothes.</summary>
    public bool needAssemble => mNeedAssemble && DLCManager.IsClientDLCCompleted();
}
