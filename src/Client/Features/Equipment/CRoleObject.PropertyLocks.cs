using Orrin.Client.Records;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Which properties of a slot the player has locked against refining.</summary>
    public RefineApplyRecordItem GetRefineItemByEquipIndex(int equipIndex) => refineApplyRecordData.GetValue(equipIndex);

    /// <summary>Which properties of a slot the player has locked against recasting.</summary>
    public RecastRecordItem GetRecastItemByEquipIndex(int equipIndex) => recastRecordData.GetValue(equipIndex);
}
