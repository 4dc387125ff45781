using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Character;

/// <summary>Reads what the server says of a single item.</summary>
internal static class ContainerItems
{
    /// <summary>What the item is, as an object of its own with this one's values; null for an unknown id.</summary>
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
