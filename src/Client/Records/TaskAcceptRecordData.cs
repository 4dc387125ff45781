namespace Orrin.Client.Records;

/// <summary>The NPCs whose main task the role has taken.</summary>
public class TaskAcceptRecordData
{
    /// <summary>Whether an NPC can give the role a main task now.</summary>
    public static bool CanAcceptedByNpcId(string npcId) => Unbuilt.Here(false);
}
