using Orrin.Client.Resources;

namespace Orrin.Client.Units;

/// <summary>The look of a model in a window.</summary>
public sealed class RoleModel
{
    public string? name;
    public int gender;

    /// <summary>The model's name in its folder.</summary>
    public string modelId = "";

    // Ids of items or names of models.
    public string weapenModel = "";
    public string clothModel = "";

    /// <inheritdoc cref="AssembleRoleForCustom.isUnarmed"/>
    public bool isUnarmed;

    public string weapenEff = "";
    public string clothEff = "";
    public string markId = "";
    public int markLevel;

    /// <summary>The player's set of strengthened equipment. The model doesn't show it.</summary>
    public int StrenSuitPkg;

    /// <summary>The folder of the model.</summary>
    public string path = ResourceDefine.ObjectPath;

    /// <summary>Whether clothes, weapon and mark are added to the model.</summary>
    public bool needAssemble = true;

    /// <summary>A player's model with its clothes and weapon.</summary>
    public static RoleModel Of(CGameObject player) => new()
    {
        name = player.Name,
        gender = player.sex,
        modelId = player.TextOf(ObjPropDefine.PropResource),
        clothModel = player.TextOf(ObjPropDefine.PropCloth),
        weapenModel = player.TextOf(ObjPropDefine.PropWeapon),
    };
}
