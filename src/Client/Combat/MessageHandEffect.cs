using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Shows what the server tells of hits, heals and buffs.</summary>
public static partial class MessageHandEffect
{
    public static void HandingEffectMessage(int id, ValueList args, object? context) => Unbuilt.Here();
}
