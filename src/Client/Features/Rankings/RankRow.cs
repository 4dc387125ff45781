using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>Somebody's place in a list, and what has brought him there. What a list doesn't tell of him stays empty.</summary>
public sealed class RankRow
{
    /// <summary>His place among all, from 1.</summary>
    public int totleNum { get; private set; }

    /// <summary>His place among those of whom was asked, such as a nation.</summary>
    public int localNum { get; private set; }

    /// <summary>A player, or a guild.</summary>
    public string roleName { get; private set; } = "";

    public int job { get; private set; }
    public int sex { get; private set; }
    public int nation { get; private set; }

    /// <summary>What counts in this list, as it is shown.</summary>
    public string info { get; private set; } = "";

    /// <summary>The same as a whole number.</summary>
    public int score { get; private set; }

    public int online { get; private set; }
    public int vipLevel { get; private set; }
    public RoleModel modelInfo { get; } = new();
    public int power { get; private set; }
    public int level { get; private set; }
    public int arenaState { get; private set; }
    public int roleFlag { get; private set; }
    public string arena_sn { get; private set; } = "";
    public string petId { get; private set; } = "";

    /// <summary>The sprite of a guild.</summary>
    public string icon { get; private set; } = "";

    public string shortName { get; private set; } = "";

    public int VipLevel => CGameObject.GetClientVip(vipLevel);

    /// <param name="at">Where the row begins among the values of the message.</param>
    public static RankRow Read(string list, ValueList values, int at)
    {
        var row = new RankRow { totleNum = values.GetInt32(at++), localNum = values.GetInt32(at++) };
        foreach (string cell in RankDefine.CellsOf(list))
            row.Take(cell, values, at++);
        if (list == RankDefine.ARENA_RANK)
            row.SetScore(row.level);
        return row;
    }

    private void Take(string cell, ValueList values, int at)
    {
        switch (cell)
        {
            case "name": modelInfo.name = roleName = values.GetWideStr(at); break;
            case "score": SetScore(values.GetInt32(at)); break;
            case "silver": info = UtilsProp.GetBigNum(values.GetInt64(at)); break;
            case "long": info = $"{values.GetInt64(at)}"; break;
            case "float": info = values.GetFloat(at).ToString("0.##", CultureInfo.InvariantCulture); break;
            case "job": job = values.GetInt32(at); break;
            case "sex": modelInfo.gender = sex = values.GetInt32(at); break;
            case "nation": nation = values.GetInt32(at); break;
            case "online": online = values.GetInt32(at); break;
            case "vip": vipLevel = values.GetInt32(at); break;
            case "power": power = values.GetInt32(at); break;
            case "level": level = values.GetInt32(at); break;
            case "state": arenaState = values.GetInt32(at); break;
            case "flag": roleFlag = values.GetInt32(at); break;
            case "cloth": modelInfo.clothModel = values.GetString(at); break;
            case "weapon": modelInfo.weapenModel = values.GetString(at); break;
            case "model": modelInfo.modelId = values.GetString(at); break;
            case "uid": arena_sn = values.GetString(at); break;
            case "partner": petId = values.GetString(at); break;
            case "short": shortName = values.GetWideStr(at); break;
            case "icon": icon = GuildLife.GetGuildIcon(values.GetInt32(at)); break;
        }
    }

    private void SetScore(int value) => (score, info) = (value, $"{value}");
}
