using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class MountClientTpl : ITemplate<string>
{
    public string id { get; set; } = "";
    public string name { get; set; } = "";
    public int ColorLevel { get; set; }
    public string script { get; set; } = "";

    /// <summary>
    /// The row of its attributes in <see cref="MountAttributePackData"/> has this number, plus its stars and a thousand for each step.
    /// </summary>
    public string baseAddPackge { get; set; } = "";
    public string mountDesc { get; set; } = "";

    /// <summary>The first part of the names of its footstep sounds.</summary>
    public string strType { get; set; } = "";
    public int defaultLevel { get; set; }
    public int defaultStep { get; set; }
    public int activateCondition { get; set; }
    public string useItem { get; set; } = "";
    public List<MountSkill> skills { get; set; } = [];

    public string GetKey() => id;
}

public class MountSkill
{
    public string SkillId { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Desc { get; set; } = "";

    /// <summary>The description of the skill's effect on other players.</summary>
    public string PVPDesc { get; set; } = "";
    public string SkillName { get; set; } = "";
}

[Asset("MountClient")]
public class MountClientData : TemplateDict<string, MountClientTpl>
{
    /// <summary>The mount, or null and an error in the log.</summary>
    public MountClientTpl? GetMountClient(string id)
    {
        if (Find(id) is { } row)
            return row;

        LogSystem.LogError(" Dont have MountClient!   ID：", id);
        return null;
    }
}
