namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    private const int AutoWalk = 21;

    /// <summary>Says whether the role walks by itself. On an escort cart it never does.</summary>
    public static void OnLogicSetAutoWalkState(int state)
    {
        if (state != 1 || ObjectManager.mRole?.linkNPC == null)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, AutoWalk, state);
    }
}
