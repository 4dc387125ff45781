namespace Orrin.Client.Features.Chat;

// Horn messages. They run across the main screen, and the chat shows one after the other.
public static partial class ChatModule
{
    private const int MaxPendingSpeakers = 20;

    /// <summary>Messages that the chat has yet to show, oldest first.</summary>
    public static Queue<ChatInfo> SpeakerChatInfo { get; } = [];

    /// <summary>Raised when a message is added.</summary>
    public static Listeners<ChatInfo> SpeakerAdded { get; } = new();

    public static void AddSpeakerInfos(ChatInfo info)
    {
        if (SpeakerChatInfo.Count >= MaxPendingSpeakers)
            SpeakerChatInfo.Dequeue();
        SpeakerChatInfo.Enqueue(info);
        SpeakerAdded.Raise(info);
        SystemText.AddSpeaker(new(
            UtilTools.FormatWith(TextManager.GetUIString("ChatFormSpeakerNoTitle"), info.ShownName) + ": " + info.ShownText,
            SystemText.SpeakerType.Normal));
    }
}
