using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The appearance of the roles of one career and sex.</summary>
public class RoleInfoTpl : ITemplate<string>
{
    /// <summary>The model's id.</summary>
    public string Id { get; set; } = "";

    /// <summary>Seconds from the model's appearance until the windows in front of it are shown.</summary>
    public float EnterTime { get; set; }

    /// <summary>Seconds that this model waits while the previous one leaves.</summary>
    public float LeaveTime { get; set; }
    public int Job { get; set; }
    public int Sex { get; set; }

    /// <summary>The head icon.</summary>
    public string Icon { get; set; } = "";

    /// <summary>The model for close looks.</summary>
    public string HighModel { get; set; } = "";

    public string GetKey() => Id;
}

[Asset("RoleInfo")]
public class RoleInfoData : TemplateDict<string, RoleInfoTpl>
{
    public RoleInfoTpl? GetModelInfo(int iJob, int iSex) => data.FirstOrDefault(row => row.Job == iJob && row.Sex == iSex);
}
