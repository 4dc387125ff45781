using Orrin.Client.Resources;

namespace Orrin.Client.Units;

/// <summary>What somebody looks like whose model is shown in a window.</summary>
public sealed class RoleModel
{
    public string? name;
    public int gender;

    /// <summary>A role's model, or that of a partner or boss.</summary>
    public string modelId = "";

    // Items or models.
    public string weapenModel = "";
    public string clothModel = "";

    public string weapenEff = "";
    public string clothEff = "";
    public string markId = "";
    public int markLevel;

    /// <summary>The set of strengthened equipment, which shines.</summary>
    public int StrenSuitPkg;

    /// <summary>The folder of the model.</summary>
    public string path = ResourceDefine.ObjectPath;

    /// <summary>The model consists of parts. Partners and bosses are of one piece.</summary>
    public bool needAssemble = true;

    /// <summary>A player, the own role or another one, as he is dressed now.</summary>
    public static RoleModel Of(CGameObject player) => new()
    {
        name = player.Name,
        gender = player.sex,
        modelId = player.TextOf(ObjPropDefine.PropResource),
        clothModel = player.TextOf(ObjPropDefine.PropCloth),
        weapenModel = player.TextOf(ObjPropDefine.PropWeapon),
    };
}
