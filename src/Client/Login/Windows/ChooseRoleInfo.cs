/*
 * Turns the server's role record into typed values for the role windows. From splits the record's
 * parameter text into pairs and looks up each value by its key; slot and name come from the record
 * itself.
 */
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>One of the account's roles, as the server describes it before it enters the world.</summary>
public sealed class ChooseRoleInfo
{
    /// <summary>The slot among the account's roles, from 0.</summary>
    public int Index { get; init; } = -1;

    public string RoleName { get; init; } = "";

    public string RoleModel { get; init; } = "";

    public string RoleWeapon { get; init; } = "";

    public string activeMark { get; init; } = "";

    public int RoleSex { get; init; }

    public int iRoleLevel { get; init; }

    /// <summary>The career, from 1.</summary>
    public int RoleWork { get; init; }

    public int CreateRoleTime { get; init; }

    public int iLastLoginTime { get; init; }

    public int bindPlatform { get; init; }

    public int RoleNation { get; init; }

    /// <summary>Reads what the server sends as "key,value;key,value".</summary>
    public static ChooseRoleInfo From(RoleData role)
    {
        // Pairs without a comma are dropped, and a value may itself contain commas. For a repeated
        // key the first value counts, since ToDictionary would throw on duplicates:
        // "Job,2;Level,30;Job,3" gives Job 2 and Level 30.
        var values = role.Para.Split(';').Select(pair => pair.Split(',', 2)).Where(pair => pair.Length == 2).DistinctBy(pair => pair[0])
            .ToDictionary(pair => pair[0], pair => pair[1]);
        // For a missing key, IntParse is given null, while the text values above fall back to an
        // empty string.
        int Number(string key) => UtilTools.IntParse(values.GetValueOrDefault(key));
        return new()
        {
            Index = role.RoleIndex,
            RoleName = role.Name,
            RoleModel = values.GetValueOrDefault("Cloth", ""),
            RoleWeapon = values.GetValueOrDefault("Weapon", ""),
            activeMark = values.GetValueOrDefault("MarkerSkinID", ""),
            RoleSex = Number("Sex"),
            iRoleLevel = Number("Level"),
            RoleWork = Number("Job"),
            CreateRoleTime = Number("RoleCreateTime"),
            iLastLoginTime = Number("RoleLoginTime"),
            bindPlatform = Number("OsType"),
            RoleNation = Number("Nation"),
        };
    }
}
