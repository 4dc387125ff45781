namespace Orrin.Client.Features.Chat;

// What players say through a horn: over everybody's view at once, and in the chat one after the other.
public static partial class ChatModule
{
    private const int MostSpeakers = 20;

    /// <summary>Wait to be shown in the chat, the oldest first.</summary>
    public static Queue<ChatInfo> SpeakerChatInfo { get; } = [];

    /// <summary>Tells that one more waits.</summary>
    public static Listeners<ChatInfo> SpeakerCame { get; } = new();

    public static void AddSpeakerInfos(ChatInfo info)
    {
        if (SpeakerChatInfo.Count >= MostSpeakers)
            SpeakerChatInfo.Dequeue();
        SpeakerChatInfo.Enqueue(info);
        SpeakerCame.Raise(info);
        SystemText.AddSpeaker(new(
            UtilTools.FormatWith(TextManager.GetUIString("ChatFormSpeakerNoTitle"), info.ShownName) + ": " + info.ShownText,
            SystemText.SpeakerType.Normal));
    }
}
