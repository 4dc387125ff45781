using System.Numerics;

namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    /// <summary>An NPC has come that offers a button to whoever is near.</summary>
    /// <param name="_sceneId">The scene in which it does.</param>
    /// <param name="distance">0 for the usual one.</param>
    /// <param name="bCheckY">One must be at its height, too.</param>
    public static void CheckNpcIsAdd(
        string npcId, Vector3 npcPos, string btnName, string _sceneId, bool _isAltarNPC, string _NPCstrID, float distance, bool bCheckY, int nation) =>
        Unbuilt.Here();

    public static void RemoveNpc(string npcID, string stringId) => Unbuilt.Here();
}
