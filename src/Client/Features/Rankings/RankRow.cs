using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>A player, a partner or a guild in a ranking. Values that the list doesn't have stay empty.</summary>
public sealed class RankRow
{
    /// <summary>The rank among all, from 1.</summary>
    public int totleNum { get; private set; }

    /// <summary>The rank among the rows that match the request, such as those of a nation.</summary>
    public int localNum { get; private set; }

    /// <summary>The name of the player or guild. For a partner, the name of its owner.</summary>
    public string roleName { get; private set; } = "";

    public int job { get; private set; }
    public int sex { get; private set; }
    public int nation { get; private set; }

    /// <summary>The score as a text.</summary>
    public string info { get; private set; } = "";

    /// <summary>0 if the list's score is a <c>long</c> or a <c>float</c>.</summary>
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

    /// <param name="index">The index of the row's first value in the message.</param>
    public static RankRow Read(string list, ValueList values, int index)
    {
        var row = new RankRow { totleNum = values.GetInt32(index++), localNum = values.GetInt32(index++) };
        foreach (string cell in RankDefine.CellsOf(list))
            row.ReadCell(cell, values, index++);
        if (list == RankDefine.ARENA_RANK)
            row.SetScore(row.level);
        return row;
    }

    private void ReadCell(string cell, ValueList values, int index)
    {
        switch (cell)
        {
            case "name": modelInfo.name = roleName = values.GetWideStr(index); break;
            case "score": SetScore(values.GetInt32(index)); break;
            case "silver": info = UtilsProp.GetBigNum(values.GetInt64(index)); break;
            case "long": info = $"{values.GetInt64(index)}"; break;
            case "float": info = values.GetFloat(index).ToString("0.##", CultureInfo.InvariantCulture); break;
            case "job": job = values.GetInt32(index); break;
            case "sex": modelInfo.gender = sex = values.GetInt32(index); break;
            case "nation": nation = values.GetInt32(index); break;
            case "online": online = values.GetInt32(index); break;
            case "vip": vipLevel = values.GetInt32(index); break;
            case "power": power = values.GetInt32(index); break;
            case "level": level = values.GetInt32(index); break;
            case "state": arenaState = values.GetInt32(index); break;
            case "flag": roleFlag = values.GetInt32(index); break;
            case "cloth": modelInfo.clothModel = values.GetString(index); break;
            case "weapon": modelInfo.weapenModel = values.GetString(index); break;
            case "model": modelInfo.modelId = values.GetString(index); break;
            case "uid": arena_sn = values.GetString(index); break;
            case "partner": petId = values.GetString(index); break;
            case "short": shortName = values.GetWideStr(index); break;
            case "icon": icon = GuildLife.GetGuildIcon(values.GetInt32(index)); break;
        }
    }

    private void SetScore(int value) => (score, info) = (value, $"{value}");
}
