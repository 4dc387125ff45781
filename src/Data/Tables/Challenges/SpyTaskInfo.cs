namespace Orrin.Data.Tables;

/// <summary>The spy quests of a nation on some days of the week.</summary>
public class TplSpyTaskInfo : ITemplate<int>
{
    public int id { get; set; }
    public int nation { get; set; }

    /// <summary>What the quests ask for.</summary>
    public TaskType.SubType criteriaTypeList { get; set; }

    /// <summary>The days, between commas: from 0 for Sunday to 6.</summary>
    public string day { get; set; } = "";
    public string taskBg { get; set; } = "";

    /// <summary>The quests, one for each number of stars and range of role levels.</summary>
    [KeyOf(typeof(TaskData))] public string TaskID { get; set; } = "";

    public int GetKey() => id;
}

[Asset("SpyTaskInfo")]
public class SpyTaskInfoData : TemplateDict<int, TplSpyTaskInfo>
{
    public TplSpyTaskInfo[] GetSpyTaskInfoByNation(int nation) => QueryAll(quest => quest.nation == nation);
}
