/*
 * Numbers the kinds of assets, which ResourceManagerEx maps to file suffixes.
 */
namespace Orrin.Client.Resources;

/// <summary>The kinds of assets.</summary>
public enum TYPERES
{
    /// <summary>
    /// As the default value, this is also the result for a type text that the table in
    /// ResourceManagerEx doesn't have.
    /// </summary>
    ETE_UNDEFINE = 0,
    ETE_CONFIG_TXT = 1,
    ETE_CONFIG_XML = 2,
    ETE_CONFIG_INI = 3,
    ETE_CONFIG_BYTES = 4,
    ETE_PREFAB = 5,
    ETE_FBX = 6,
    ETE_MAT = 7,
    ETE_TEXTURE2D_PNG = 8,
    ETE_TEXTURE2D_TGA = 9,
    ETE_TEXTURE2D_JPG = 10,
    ETE_TEXTURE2D_BMP = 11,
    ETE_SCENE = 12,
    ETE_ACTION = 13,
    ETE_MUSIC_OGG = 14,
    ETE_MUSIC_WAV = 15,
    ETE_FONT = 16,
    ETE_ANIM = 17,
    ETE_ANIMCON = 18,
    ETE_MUSIC_MP3 = 19,
    ETE_FLARE = 20,
    ETE_MESH = 21,
    ETE_LUA = 22,
    ETE_MAX = 23,
}
