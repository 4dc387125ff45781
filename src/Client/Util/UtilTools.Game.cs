using Orrin.Client.Resources;

namespace Orrin.Client.Util;

/// <summary>
/// Icons and texts for careers, nations, skills and so on. Unless a method says otherwise, unknown numbers give an empty text.
/// </summary>
public static partial class UtilTools
{
    /// <summary>The head icon for a career and sex.</summary>
    public static string GetSpriteName(int job, int sex) =>
        TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(job, sex)?.Icon ?? "";

    public static string GetJobIconSpriteName(int job) => job switch
    {
        1 => "chuangjue_qiang02",
        2 => "chuangjue_jian02",
        3 => "chuangjue_shan02",
        _ => "",
    };

    public static string GetMarkIcon(int job) => job switch
    {
        1 => "Mark02",
        2 => "Mark04",
        3 => "Mark03",
        _ => "",
    };

    /// <summary>The path of a portrait. Unknown careers get those of the third one.</summary>
    public static string GetPhotoByJobAndSex(int job, int sex) => ResourceDefine.RoleHeadPath + (job, sex) switch
    {
        (1, 1) => "hero02",
        (1, _) => "hero05",
        (2, 1) => "hero01",
        (2, _) => "hero04",
        (_, 1) => "hero03",
        _ => "hero06",
    };

    public static string GetNationSpriteName(int nation) => nation switch
    {
        1 => "buff_001jianghu",
        2 => "buff_001chaoting",
        _ => "",
    };

    /// <summary>The emblem of an office in a nation. Unknown nations get those of the first one.</summary>
    public static string GetNationPostSpriteName(int nation, int postType)
    {
        string emblem = postType switch
        {
            1 => "_04",
            2 => "_03",
            3 => "_02",
            4 => "_01",
            5 => "_05",
            _ => "",
        };
        return emblem.Length == 0 ? "" : (nation == 2 ? "jyw" : "wl") + emblem;
    }

    /// <summary>The icon for the state of a quest.</summary>
    public static string GetTaskSpriteName(int state) => state switch
    {
        1 => "buff_wenhao_01",
        2 => "buff_wenhao_02",
        4 => "buff_wenhao_00",
        _ => "",
    };

    /// <summary>The name of a VIP level. Unknown levels get the name of the lowest one.</summary>
    public static string GetVipName(int level) => TextManager.GetString($"vip0{(level is >= 0 and <= 8 ? level : 0)}");

    /// <summary>The icon of a VIP level. Level 0 and unknown levels get the icon of level 1.</summary>
    public static string GetVipIconName(int level) => $"vip{(level is >= 1 and <= 8 ? level : 1)}";

    /// <summary>The icon of the potion for a VIP level.</summary>
    public static string GetHpSpriteByVipLevel(int level) =>
        TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("potion_quality", level) switch
        {
            1 => "Skill_HP",
            2 => "Skill_HP2",
            3 => "Skill_HP3",
            4 => "Skill_HP4",
            _ => "",
        };

    /// <summary>Whether the uid is the player's own.</summary>
    public static bool Self(string? uid) => !string.IsNullOrEmpty(uid) && ObjectManager.mRole?.mstrUid == uid;

    /// <summary>Whether the camp is the player's own.</summary>
    public static bool RelaSameCampByRole(int camp) => ObjectManager.mRole?.mCamp == camp;

    /// <summary>
    /// The description of a skill with its numbers. They are green if <paramref name="open"/> is true, and red otherwise. If a number
    /// changes on the next level, the new one follows in brackets. Empty if the skill has no numbers.
    /// </summary>
    public static string SkillDesc(string descID, string curPorpPackID, string nextPorpPackID, bool open)
    {
        if (SkillNumbers(curPorpPackID) is not { } numbers)
            return "";

        string[] next = SkillNumbers(nextPorpPackID) ?? [];
        return FillDescription(descID, numbers.Select((number, i) =>
            (open ? LabelTool.GreenString(number) : LabelTool.RedString(number))
            + (next.Length >= numbers.Length && next[i] != number ? LabelTool.RedString($"({next[i]})") : "")));
    }

    /// <summary>The description of a skill with its numbers, or the unchanged text if the skill has none.</summary>
    public static string SkillDesc(string descID, string curPorpPackID) =>
        SkillNumbers(curPorpPackID) is { } numbers
            ? FillDescription(descID, numbers.Select(LabelTool.GreenString))
            : TextManager.GetUIString(descID);

    private static string[]? SkillNumbers(string id) =>
        TemplateManager.GetTemplateData<SkillDescPackData>() is { } table && table.HasTemplate(id) && table.GetTemplate(id) is { } pack
            ? Array.FindAll([pack.strA, pack.strB], text => text.Length > 0)
            : null;

    private static string FillDescription(string descID, IEnumerable<string> numbers)
    {
        string description = TextManager.GetString(descID);
        try
        {
            return string.Format(description, [.. numbers]);
        }
        catch (FormatException)
        {
            LogSystem.LogWarning("The text of ", descID, " has room for other numbers than its skill has");
            return description;
        }
    }
}
