using Orrin.Client.Features.Chat;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    public enum SpeakerType
    {
        /// <summary>From the game masters. The next message waits for its end.</summary>
        Gmcc = 0,
        Normal = 1,
        None = 2,
    }

    /// <summary>A message that a player or a game master has sent to all players.</summary>
    public sealed record SpeakerInfo(string text, SpeakerType type);

    private const double SpeakerSeconds = 15;
    private const int BarrageHalfHeight = 260;

    private readonly Queue<SpeakerInfo> _speakerQueue = [];
    private SpeakerInfo? _curPlaySpeakInfo;
    private Routine? _speakerRoutine;

    /// <summary>Lets a message run across the top of the screen. After a second, the next one may replace it.</summary>
    public static void AddSpeaker(SpeakerInfo? info)
    {
        if (info == null || Window is not { } window)
            return;
        window._speakerQueue.Enqueue(info);
        if (window._speakerRoutine is not { IsDone: false })
            window._speakerRoutine = window.StartRoutine(window.ShowSpeakers());
    }

    /// <summary>Lets a line of the chat fly across the screen, unless something covers the world.</summary>
    public static void AddBarrage(string text)
    {
        if (!UIManager.IsWorldCovered)
            Window?.PlayBarrage(text);
    }

    private IEnumerator<Wait?> ShowSpeakers()
    {
        while (_speakerQueue.Count > 0)
        {
            yield return Pause(1);
            if (_curPlaySpeakInfo?.type != SpeakerType.Gmcc && _speakerQueue.Dequeue() is { text.Length: > 0 } info)
                ShowSpeaker(info);
        }
    }

    private void ShowSpeaker(SpeakerInfo info)
    {
        _curPlaySpeakInfo = info;
        var speaker = Need("Speaker");
        var band = Need("Speaker/SpeakerBG").Area!;
        var text = Need<Text>("Speaker/SpeakerBG/SpeakerTip");
        var area = text.Node.Area!;
        speaker.Active = true;
        text.Content = ChatModule.GenerateExpressionCode(info.text, 24, 1);
        Tween.Stop(area);
        area.AnchoredPosition = new(band.Width / 2, 0);
        area.TweenAnchoredX(-band.Width / 2 - area.Width, SpeakerSeconds).WithEase(Ease.Linear).InRealTime().OnEnd(() =>
        {
            speaker.Active = false;
            _curPlaySpeakInfo = null;
        });
    }

    private void PlayBarrage(string content)
    {
        const string pool = PoolManagerUtils.PoolKey.Prefab_SystemTextBarrage;
        if (Take(pool, Need("BarrageContainer")) is not { } line)
            return;
        var text = line.FindBelow("BarrageString")!.GetComponent<Text>()!;
        text.Content = ChatModule.GenerateExpressionCode(content, 30, 1);
        line.Area!.AnchoredPosition = new(0, Random.Shared.Next(-BarrageHalfHeight, BarrageHalfHeight));
        line.Area.TweenAnchoredX(-Node.Area!.Width - text.Node.Area!.Width, Random.Shared.Next(8, 10)).WithEase(Ease.Linear).InRealTime()
            .OnEnd(() => PoolManagerUtils.PushPrefab(pool, line));
    }
}
