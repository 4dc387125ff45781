namespace Orrin.Data.Tables;

/// <summary>The buildings of a guild: main hall, treasury, guest house, store, academy and shop.</summary>
public enum GuildBuildingType
{
    BUILD_BUILDING_TYPE_JU_YI_TING = 1,
    BUILD_BUILDING_TYPE_JIN_KU = 2,
    BUILD_BUILDING_TYPE_XIANG_FANG = 3,
    BUILD_BUILDING_TYPE_CANGKU = 4,
    BUILD_BUILDING_TYPE_SHU_YUAN = 5,
    BUILD_BUILDING_TYPE_SHANG_DIAN = 6,
    BUILD_BUILDING_TYPE_MAX = 7,
}
