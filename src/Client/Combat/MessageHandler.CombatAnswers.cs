using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void HandingSkillMessage(int id, ValueList args, object? context) => Unbuilt.Here();
}
