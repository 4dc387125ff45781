using System.IO;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;
using Orrin.Engine.Video;

namespace Orrin.Client.Presentation;

/// <summary>Plays video files. One that can't be played also ends, after some seconds at most.</summary>
public sealed class MediaCtrl
{
    private const string Folder = "movies/";

    private Action? _onStart;
    private Action? _onEnd;
    private Projector? _projector;

    /// <summary>A video plays or is loading.</summary>
    public bool IsPlaying => _projector != null;

    /// <summary>Plays a video. If it replaces another one, callbacks that are null are taken over from that.</summary>
    /// <param name="mediaName">The name of a file in the store's folder "Movies", or a whole path.</param>
    /// <param name="onStart">Called when the first frame shows; never for a video that can't be played.</param>
    /// <param name="bClickSkip">The player may skip the video once it shows.</param>
    public void StartPlayMdeia(string mediaName, Action? onStart, Action? onEnd, bool bClickSkip)
    {
        Clear();
        (_onStart, _onEnd) = (onStart ?? _onStart, onEnd ?? _onEnd);
        string file = Path.IsPathFullyQualified(mediaName) ? mediaName : FindFile(mediaName);
        string? problem = !File.Exists(file) ? "there is no such file"
            : VideoPlayer.Program == null ? "it takes the program ffmpeg"
            : null;
        if (problem != null)
        {
            LogSystem.LogWarning("The video ", mediaName, " isn't shown: ", problem);
            EndPlay();
            return;
        }

        _projector = new Node("Video").AddComponent<Projector>();
        _projector.Begin(this, file, bClickSkip);
        SoundControl.RecoverBGVolume();
    }

    /// <summary>Ends the video. Its callback is called once, however often this method is.</summary>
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
        /// <summary>After this time, a video ends if it hasn't started or if the player can't skip it.</summary>
        private const double TimeoutSeconds = 9;

        /// <summary>In metres. So high above the scene, the listener doesn't hear what sounds at a place in it.</summary>
        private const float ListenerHeight = 1e5f;

        private readonly GameKey _closeKey = GameKey.Find("Close")!;
        private MediaCtrl _owner = null!;
        private VideoPlayer _player = null!;
        private string _file = "";
        private double _timeoutTime;
        private bool _hasStarted;
        private bool _canSkip;

        public void Begin(MediaCtrl owner, string file, bool bClickSkip)
        {
            (_owner, _file, _canSkip, _timeoutTime) = (owner, file, bClickSkip, World.Clock.RealTime + TimeoutSeconds);
            var view = Node.AddComponent<Camera>();
            (view.Depth, view.BaseMask, view.Clear, view.IsOrthographic) = (2, 1 << GameLayer.Layer_Nothing, CameraClear.Color, true);
            Node.Position = new(0, ListenerHeight, 0);
            Node.AddComponent<AudioListener>();
            _player = Node.AddComponent<VideoPlayer>();
            _player.Open(file);
        }

        /// <summary>Runs late, so that the key that skips the video doesn't also skip the cutscene around it.</summary>
        protected override void OnLateFrame()
        {
            if (!_hasStarted && _player.IsReady && !_player.IsOver)
            {
                _hasStarted = true;
                _player.Play(SystemSetting.Sound ? SystemSetting.SoundVoice : 0);
                _owner.ReadyPlay();
                return;
            }

            bool isTimedOut = World.Clock.RealTime >= _timeoutTime && !(_hasStarted && _canSkip);
            if (!_hasStarted && (isTimedOut || _player.IsOver))
                LogSystem.LogWarning("The video ", _file, " can't be shown: ", _player.Fault ?? "it doesn't begin");
            bool isSkipped = _hasStarted && _canSkip && (World.Input.PointerPressed || _closeKey.WasPressed);
            if (isTimedOut || isSkipped || _player.IsOver)
                _owner.EndPlay();
        }

        protected override void OnDestroyed()
        {
            if (ReferenceEquals(_owner._projector, this))
                _owner.EndPlay();
        }
    }
}
