namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Goes home to the player's guild.</summary>
    public static void OnLogicEnterGuildStation() => Unbuilt.HereForPress();
}
