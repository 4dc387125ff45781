using System.IO;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;
using Orrin.Engine.Video;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays films that come as video files. One that can't be shown ends as soon as it begins, and whoever waits for its end goes on.
/// </summary>
public sealed class MediaCtrl
{
    private const string Folder = "movies/";

    private Action? _onStart;
    private Action? _onEnd;
    private Projector? _projector;

    /// <summary>A video is seen, or about to be.</summary>
    public bool IsPlaying => _projector != null;

    /// <summary>Plays a video. Without an action for its end, the one of a video that hasn't ended yet stays.</summary>
    /// <param name="mediaName">The name of a file in the store's folder "Movies", or a whole path.</param>
    /// <param name="onStart">Called once the video is seen, so not for one that can't be shown.</param>
    /// <param name="bClickSkip">The player may end it, as soon as he sees it.</param>
    public void StartPlayMdeia(string mediaName, Action? onStart, Action? onEnd, bool bClickSkip)
    {
        Clear();
        (_onStart, _onEnd) = (onStart ?? _onStart, onEnd ?? _onEnd);
        string file = Path.IsPathFullyQualified(mediaName) ? mediaName : FindFile(mediaName);
        string? obstacle = !File.Exists(file) ? "there is no such file"
            : VideoPlayer.Program == null ? "it takes the program ffmpeg"
            : null;
        if (obstacle != null)
        {
            LogSystem.LogWarning("The video ", mediaName, " isn't shown: ", obstacle);
            EndPlay();
            return;
        }

        _projector = new Node("Video").AddComponent<Projector>();
        _projector.Begin(this, file, bClickSkip);
        SoundControl.RecoverBGVolume();
    }

    /// <summary>Ends the video. Its action for that is called once, however often this is.</summary>
    public void EndPlay()
    {
        Clear();
        var onEnd = _onEnd;
        (_onStart, _onEnd) = (null, null);
        onEnd?.Invoke();
    }

    private static string FindFile(string mediaName) =>
        BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(Folder + mediaName.ToLowerInvariant()) is { } listed
            ? Config.GetABLoadFromFilePath(listed.Path)
            : "";

    private void Clear()
    {
        var projector = _projector;
        _projector = null;
        if (ReferenceEquals(projector, null))
            return;
        projector.OrNull()?.Node.Destroy();
        SoundControl.RecoverBGVolume();
    }

    private void ReadyPlay()
    {
        var onStart = _onStart;
        _onStart = null;
        onStart?.Invoke();
    }

    /// <summary>Shows one video, and ends with its scene.</summary>
    private sealed class Projector : Component
    {
        /// <summary>In seconds. By then a video has to be seen, and one that the player can't end is over.</summary>
        private const double Protection = 9;

        /// <summary>The player's ears are so high above the scene that he hears nothing of it.</summary>
        private const float EarsHeight = 1e5f;

        private readonly GameKey _close = GameKey.Named("Close")!;
        private MediaCtrl _owner = null!;
        private VideoPlayer _player = null!;
        private string _file = "";
        private double _end;
        private bool _bStart;
        private bool _bClickSkip;

        public void Begin(MediaCtrl owner, string file, bool bClickSkip)
        {
            (_owner, _file, _bClickSkip, _end) = (owner, file, bClickSkip, World.Clock.RealTime + Protection);
            var eye = Node.AddComponent<Camera>();
            (eye.Depth, eye.BaseMask, eye.Clear, eye.IsOrthographic) = (2, 1 << GameLayer.Layer_Nothing, CameraClear.Color, true);
            Node.Position = new(0, EarsHeight, 0);
            Node.AddComponent<AudioListener>();
            _player = Node.AddComponent<VideoPlayer>();
            _player.Open(file);
        }

        /// <summary>Late, so that the key which ends the video doesn't end what it was shown in, too.</summary>
        protected override void OnLateFrame()
        {
            if (!_bStart && _player.IsReady && !_player.IsOver)
            {
                _bStart = true;
                _player.Play(SystemSetting.Sound ? SystemSetting.SoundVoice : 0);
                _owner.ReadyPlay();
                return;
            }

            bool isLate = World.Clock.RealTime >= _end && !(_bStart && _bClickSkip);
            if (!_bStart && (isLate || _player.IsOver))
                LogSystem.LogWarning("The video ", _file, " can't be shown: ", _player.Fault ?? "it doesn't begin");
            bool isSkipped = _bStart && _bClickSkip && (World.Input.PointerPressed || _close.WasPressed);
            if (isLate || isSkipped || _player.IsOver)
                _owner.EndPlay();
        }

        protected override void OnDestroyed()
        {
            if (ReferenceEquals(_owner._projector, this))
                _owner.EndPlay();
        }
    }
}
