namespace Orrin.Client.Objects;

/// <summary>Finds the rows of NPCs in three tables.</summary>
public static class NPCManager
{
    private static IEnumerable<TemplateDict<string, NpcClientTpl>> Tables => new TemplateDict<string, NpcClientTpl>?[]
    {
        TemplateManager.GetTemplateData<NpcClientData>(),
        TemplateManager.GetTemplateData<NpcFuncClientData>(),
        TemplateManager.GetTemplateData<NpcTrapClientData>(),
    }.OfType<TemplateDict<string, NpcClientTpl>>();

    /// <summary>The row with this id, if it has this script.</summary>
    public static NpcClientTpl? GetObjectInfo(string strScript, string strResId) =>
        Tables.Select(table => Find(table, strResId)).FirstOrDefault(row => row?.Script == strScript);

    /// <summary>0 for an unknown NPC.</summary>
    public static int GetObjectLevel(string id) => Find(id)?.Level ?? 0;

    /// <summary>The path of its model; empty for an unknown NPC.</summary>
    public static string GetObjectResouce(string id) => Find(id)?.Resource ?? "";

    private static NpcClientTpl? Find(string id) => Tables.Select(table => Find(table, id)).FirstOrDefault(row => row != null);

    private static NpcClientTpl? Find(TemplateDict<string, NpcClientTpl> table, string id) =>
        table.HasTemplate(id) ? table.GetTemplate(id) : null;
}
