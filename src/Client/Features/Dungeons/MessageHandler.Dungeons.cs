namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Asks which bosses can be fought now.</summary>
    public static void OnClientQueryBossState() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, (int)MessageDefine.CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE);
}
