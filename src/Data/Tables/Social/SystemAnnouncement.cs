/*
 * Holds announcements looked up by ID.
 */
namespace Orrin.Data.Tables;

public class SystemAnnouncementTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string PanelName { get; set; } = "";
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The news that windows show.</summary>
[Asset("SystemAnnouncement")]
public class SystemAnnouncementData : TemplateDict<int, SystemAnnouncementTpl>
{
    /// <summary>
    /// Uses Find instead of GetTemplate, so an unknown id gives null without a warning in the log.
    /// </summary>
    public SystemAnnouncementTpl? GetTpl(int id) => Find(id);
}
