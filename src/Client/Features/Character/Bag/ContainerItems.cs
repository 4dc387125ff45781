using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Character;

/// <summary>Reads a single item from the server's properties.</summary>
internal static class ContainerItems
{
    /// <summary>A copy of the item's template with the values of this piece; null for an unknown id.</summary>
    public static ItemInfo? ReadItemInfo(IGameObject obj)
    {
        string id = obj.Text("Config");
        int quality = obj.Int("ColorLevel");
        if (UtilsProp.GetItemInfo(id, quality) is not { } itemInfo)
        {
            LogSystem.LogErrorFormat("Can not find item:{0}", id);
            return null;
        }

        if (itemInfo is EquipItemInfo equip)
        {
            equip.strID = EquipClientData.WithQuality(id, quality);
            equip.strAddPackage = obj.Int("AddPackage");
            equip.strModifyPackage = obj.Text("ModifyAddPackage");
            equip.AddPackageModify = obj.Text("AddPackageModify");
            equip.SpecialPackage = obj.Text("SpecialPackage");
            equip.StarLevel = obj.Int("EquipStarLevel");
        }
        else if (!itemInfo.IsBianStone)
        {
            itemInfo = itemInfo.Copy();
        }
        if (obj.FindProp("ColorLevel"))
            itemInfo.iColorLevel = quality;
        itemInfo.uniqueId = obj.Text("UniqueID");
        return itemInfo;
    }
}
