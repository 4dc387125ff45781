/*
 * Turns the guild's log entries, which arrive as a type, a time and arguments separated by commas,
 * into dated lines of text. ParseLogUnit splits the arguments and TextOf chooses by type how to
 * read them, with separate parsers for types whose first argument is a kind or reason that decides
 * the layout of the rest. These choose a text key and its values and pass them to Fill, which
 * looks up the text and inserts the values. Null means that an entry is deliberately hidden, while
 * missing arguments raise exceptions that ParseLogUnit catches. No state is kept between entries.
 */
using static Orrin.Data.Protocol.GuildLogNumType;
using static Orrin.Data.Protocol.GuildLogType;

namespace Orrin.Client.Features.Guild;

/// <summary>Formats the entries of a guild's log.</summary>
public static class GuildLog
{
    /// <summary>
    /// The highest battle result that has a text; results run from 1 to this number, and others are
    /// shown as an empty string.
    /// </summary>
    private const int BattleResultCount = 6;

    /// <summary>A line with its date; empty for unreadable entries and for those that aren't shown.</summary>
    public static string ParseLogUnit(GuildLogUnit unit)
    {
        try
        {
            // Empty content must become an empty array, because splitting an empty string would
            // give one empty argument. The date is added only to a text that isn't null, so hidden
            // entries don't leave a lone date.
            return TextOf(unit.type, unit.content.Length > 0 ? unit.content.Split(',') : []) is { } text
                ? TimeOf(unit.time) + text
                : "";
        }
        catch (Exception error) when (error is FormatException or IndexOutOfRangeException or ArgumentOutOfRangeException)
        {
            // The parsers index the parts without checking their number, so a short entry ends up
            // here. The raw content is logged, and the empty result lets the caller go on with the
            // other entries.
            LogSystem.Log("The guild's log has an unreadable entry: ", unit.type, " ", unit.content);
            return "";
        }
    }

    /// <summary>The date and the time of day.</summary>
    internal static string TimeOf(long seconds)
    {
        DateTime time = UtilTools.ConvertSecsToDateTime(seconds);
        // The year isn't passed to the text. 5 March, 09:07 gives the values 3, 5 and "09:07".
        return UtilTools.FormatWith(TextManager.GetSysString("guild_log_base"), time.Month, time.Day, $"{time:HH:mm}");
    }

    /// <summary>Null for entries that aren't shown.</summary>
    private static string? TextOf(GuildLogType type, string[] parts) => type switch
    {
        GUILD_LOG_TYPE_ADD_GUILD_NUM => ParseGuildNumLog(parts, isIncrease: true),
        GUILD_LOG_TYPE_DEC_GUILD_NUM => ParseGuildNumLog(parts, isIncrease: false),
        GUILD_LOG_TYPE_PROMOTION_NEW or GUILD_LOG_TYPE_DEMOTION_NEW =>
            parts is [var member, var before, var now] ? Fill(type, Escape(member), Translate(before), Translate(now)) : null,
        GUILD_LOG_TYPE_DEC_DONATE => parts is [var member, var reason, _, var amount, _]
            ? Fill(type, Escape(member), amount, TextManager.GetUIString($"GuildInfoPanel_DecDonateType{Number(reason) + 1}"))
            : null,
        GUILD_LOG_TYPE_BUILDING => ParseGuildBuildLog(parts),
        GUILD_LOG_TYPE_SKILL => ParseGuildSkillLog(parts),
        GUILD_LOG_USE_RARE_TREASURE => Fill(type, TextManager.GetUIString($"GuildTeasureName{parts[0]}"), Escape(parts[1])),
        GUILD_LOG_GIVE_OUT_BONUS =>
            Fill("guild_Bo_log_", parts, Number(parts[0]) == (int)GuildLogBonusType.GUILD_LOG_BONUS_TYPE_ADD_BONUS ? 3 : 2),
        GUILD_LOG_GUILD_BATTLE => ParseGuildBattleLog(parts),
        GUILD_LOG_MEMBER_EVENT => Fill("guild_M_log_", parts, 2),
        GUILD_LOG_ACTIVITY_EVENT => Fill("guild_A_log_", parts, 2),
        GUILD_LOG_TYPE_ACTIVITY => Fill(type, [.. parts.Select(Translate)]),
        _ => Fill(type, [.. parts.Select(Escape)]),
    };

    /// <summary>A change of one of the guild's resources.</summary>
    private static string? ParseGuildNumLog(string[] parts, bool isIncrease)
    {
        // The parts are the reason, the member's name, the resource and the amount. The local
        // functions below read their parts only when called, so a hidden reason needs no further
        // parts.
        var reason = (GuildLogNumType)Number(parts[0]);
        string Key(GuildLogNumType kind) => $"guild_N_log_{(int)kind}";
        string Amount() => $"{Number(parts[3]):N0}";
        string Name() => GuildLife.GetGuildNumName((GuildNumType)Number(parts[2]));
        // The direction matters only for purchases, where one reason has two texts. The comparison
        // with "greater than" relies on the numeric order of the enum: later reasons are hidden
        // unless an arm above names them. A donation is also hidden if its worth in silver can't
        // be computed.
        return reason switch
        {
            GUILD_NUM_CHANGE_GM or GUILD_NUM_CHANGE_CHANGE_GUILD_NOTIFY or GUILD_NUM_CHANGE_CHANGE_SHORT_NAME =>
                Fill(Key(reason), Amount()),
            GUILD_NUM_CHANGE_DONATE =>
                InTradeSilver(Number(parts[3])) is { } worth ? Fill(Key(reason), Escape(parts[1]), Amount(), worth) : null,
            GUILD_NUM_CHANGE_BUY_GUILD_NUM =>
                Fill(Key(isIncrease ? GUILD_NUM_CHANGE_BUY_GUILD_NUMADD : GUILD_NUM_CHANGE_BUY_GUILD_NUMDEC), Name(), Amount()),
            GUILD_NUM_CHANGE_SHOP => Fill(Key(reason), Escape(parts[1]), Name(), Amount()),
            GUILD_NUM_CHANGE_TOWN_ADD or GUILD_NUM_CHANGE_TASK or GUILD_NUM_CHANGE_KIDNAP or > GUILD_NUM_CHANGE_NOT_OPEN_GUILD_ACTIVITY =>
                null,
            _ => Fill(Key(reason), Name(), Amount()),
        };
    }

    /// <summary>Converts a donation to trade silver. Null if the configuration can't be read.</summary>
    private static long? InTradeSilver(long capital) =>
        GameConfigManager.GetStrVal("GuildDonate").Split(',') is not [var copper, _, var silver] ? null
            : Number(copper) is not 0 and var rate ? capital * Number(silver) / rate : 0;

    private static string ParseGuildBuildLog(string[] parts)
    {
        // Takes the index of the part, because the building's position depends on the kind of
        // entry.
        string Name(int part) => GuildLife.GetGuildBuildName((GuildBuildingType)Number(parts[part]));
        string key = $"guild_B_log_{Number(parts[0])}";
        // Kinds up to the stop of an upgrade share one layout, with the building in part 2 and
        // part 1 left out, so the order of the enum's values matters. After a finished upgrade,
        // the building is in part 1 instead. Kinds without an arm get their text without values.
        return (GuildLogBuildingType)Number(parts[0]) switch
        {
            <= GuildLogBuildingType.BUILDING_LOG_TYPE_STOP_BUILDING => Fill(key, Name(2), parts[3]),
            GuildLogBuildingType.BUILDING_LOG_TYPE_LV_UP_SUCCESS => Fill(key, Name(1), parts[2]),
            GuildLogBuildingType.BUILDING_LOG_TYPE_MAINTAIN_ADD_STUDY_EXP or GuildLogBuildingType.BUILDING_LOG_TYPE_MAINTAIN_DEC_FRD =>
                Fill(key, parts[1]),
            _ => Fill(key),
        };
    }

    private static string ParseGuildSkillLog(string[] parts)
    {
        // The part is the skill's id and becomes a text key, so "301" is looked up as "301_Name".
        string Name(int part) => TextManager.GetNameString($"{parts[part]}_Name");
        string key = $"guild_S_log_{Number(parts[0])}";
        // As with buildings, the comparison relies on the enum's order: the skill is in part 2 for
        // kinds up to the stop of a study, but in part 1 once a level is reached.
        return (GuildLogSkillType)Number(parts[0]) switch
        {
            <= GuildLogSkillType.SKILL_LOG_TYPE_STOP_STUDY => Fill(key, Name(2)),
            GuildLogSkillType.SKILL_LOG_TYPE_SKILL_LV_UP => Fill(key, Name(1), parts[2]),
            _ => Fill(key),
        };
    }

    private static string? ParseGuildBattleLog(string[] parts)
    {
        int kind = Number(parts[0]);
        string key = $"guild_W_log_{kind}";
        // Read only by the kinds that name a city, so the others may come without a second part.
        string City() => GuildLife.GetGuildCityNameByID(parts[1]);
        // Kinds 5 and 6 are hidden. For 15 and 16, parts 2 and 3 are skipped, part 4 is a number,
        // and the awards follow without a separator in the output: "15,3,0,0,5000,a:2,b:1" gives
        // the city with id 3, 5000 with digit grouping, and "a*2b*1" if a and b have no texts. An
        // award that isn't a pair adds nothing.
        return kind switch
        {
            0 or 7 or 8 or 13 or 14 => Fill(key, City()),
            1 or 2 or 3 or 4 => Fill(key, City(), Escape(parts[2])),
            5 or 6 => null,
            9 or 10 => Fill(key, City(), Number(parts[2]) is >= 1 and <= BattleResultCount and var result
                ? TextManager.GetUIString($"BattleResultType_{result}")
                : ""),
            // The awards are separated by commas, too, so all remaining parts are awards.
            15 or 16 => Fill(key, City(), $"{Number(parts[4]):N0}", string.Concat(
                parts[5..].Select(static award => award.Split(':') is [var item, var count] ? $"{Translate(item)}*{count}" : ""))),
            _ => Fill(key),
        };
    }

    /// <summary>The first part is the kind, the second a name, and the rest may be keys of texts.</summary>
    private static string Fill(string prefix, string[] parts, int count) =>
        Fill(prefix + Number(parts[0]),
            [.. parts[1..(count + 1)].Select(static (part, index) => index == 0 ? Escape(part) : Translate(part))]);

    /// <summary>
    /// The enum's number is part of the text key, so renumbering the types would select other
    /// texts.
    /// </summary>
    private static string Fill(GuildLogType type, params object?[] values) => Fill($"guild_log_{(int)type}", values);

    private static string Fill(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetString(key) ?? "", values);

    private static int Number(string part) => UtilTools.IntParse(part);

    /// <summary>For text that players may have written.</summary>
    private static string Escape(string part) => Text.Escape(part);

    /// <summary>
    /// A key without a text comes back as null or as the key itself. Either way the part is treated
    /// as plain text and escaped, whereas a text that was found is returned unescaped.
    /// </summary>
    private static string Translate(string key) => TextManager.GetString(key) is { } text && text != key ? text : Text.Escape(key);
}
