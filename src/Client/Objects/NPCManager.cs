using Orrin.Data.Tables;

namespace Orrin.Client.Objects;

/// <summary>Finds the rows of NPCs.</summary>
public static class NPCManager
{
    public static NpcClientTpl? GetObjectInfo(string strScript, string strResId) => Unbuilt.Here<NpcClientTpl?>(null);

    public static int GetObjectLevel(string id) => Unbuilt.Here(0);

    public static string GetObjectResouce(string id) => Unbuilt.Here("");
}
