namespace Orrin.Client.Units;

/// <summary>Lets the player's role in the world try on clothes.</summary>
public static partial class ModelUIFactory
{
    /// <summary>Starts or ends the fitting. The role then wears its own clothes.</summary>
    public static void AssembleDefaultFashionsForEdit(bool fashionEditMode)
    {
        if (ObjectManager.mRole is not { } role || role.mFBX == null)
            return;
        role.inFashionEditMode = fashionEditMode;
        if (fashionEditMode)
        {
            AssembleFashionForEdit("", RehandlePart.Weapon);
            AssembleFashionForEdit("", RehandlePart.Body);
            return;
        }

        ModelLoader.LoadFashion(role.mVisualTrans, role, role.mDataObject, null);
    }

    /// <summary>Puts a fashion on the role; with an empty id, the role's own clothes.</summary>
    public static void AssembleFashionForEdit(string selectBaseID, RehandlePart part)
    {
        if (ObjectManager.mRole is not { mDataObject: { } data } role || role.mFBX == null)
            return;
        string fashion = FashionMainData.GetModelStr(
            TemplateManager.GetTemplateData<FashionMainData>()?.GetFashionTpl(selectBaseID), role.sex);
        ModelLoader.AssembleFashionModelForCustom(new()
        {
            sex = role.sex,
            fbxObj = role.mFBX,
            strModel = TextOf(ObjPropDefine.PropResource),
            clothId = fashion.Length > 0 ? fashion : TextOf(ObjPropDefine.PropCloth),
            weaponId = fashion.Length > 0 ? fashion : TextOf(ObjPropDefine.PropWeapon),
        }, part);

        string TextOf(string property) => data.QueryPropString(property, out string text) ? text : "";
    }
}
