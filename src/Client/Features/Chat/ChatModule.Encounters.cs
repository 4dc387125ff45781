namespace Orrin.Client.Features.Chat;

// The players whom one has met of late.
public static partial class ChatModule
{
    public enum QueryInfoType
    {
        Chat = 0,
        Team = 1,
    }

    public static void AddToEncounter(string name, int sex, int job, int nation, int power, int level, QueryInfoType type) => Unbuilt.Here();
}
