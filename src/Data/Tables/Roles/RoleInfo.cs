using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The appearance of the roles of one job and sex.</summary>
public class RoleInfoTpl : ITemplate<string>
{
    /// <summary>The model's id, by which others name the role's looks.</summary>
    public string Id { get; set; } = "";

    /// <summary>Seconds that the choice of roles waits once the model has come.</summary>
    public float EnterTime { get; set; }

    /// <summary>Seconds that it gives the model to leave.</summary>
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
