namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Asks the player whether a quest shall carry him to its scene.</summary>
    public static void OnLogicTaskTransfer(int targetScene, int taskID) => Unbuilt.HereForPress();
}
