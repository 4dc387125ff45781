namespace Orrin.Client.Presentation;

/// <summary>
/// Plays films that come as video files. No decoder for them runs on all systems, so a video ends as soon as it begins, and whoever
/// waits for its end goes on.
/// </summary>
public sealed class MediaCtrl
{
    private Action? _onEnd;

    /// <summary>Plays a video. Without an action for its end, the one of a video that hasn't ended yet stays.</summary>
    /// <param name="onStart">Called once the video is seen, so not for one that can't be shown.</param>
    /// <param name="bClickSkip">The player may end it by a click.</param>
    public void StartPlayMdeia(string mediaName, Action? onStart, Action? onEnd, bool bClickSkip)
    {
        _onEnd = onEnd ?? _onEnd;
        LogSystem.LogWarning("Videos can't be shown, so this one is skipped: ", mediaName);
        EndPlay();
    }

    /// <summary>Ends the video. Its action for that is called once, however often this is.</summary>
    public void EndPlay()
    {
        var onEnd = _onEnd;
        _onEnd = null;
        onEnd?.Invoke();
    }
}
