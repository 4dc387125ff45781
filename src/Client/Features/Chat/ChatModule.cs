namespace Orrin.Client.Features.Chat;

/// <summary>The chat and its channels.</summary>
public static partial class ChatModule
{
    /// <summary>Empties the lists that are shown.</summary>
    public static void ClearShowList() => Unbuilt.Here();
}
