/*
 * Plays videos through MediaCtrl and SequenceControl, with a shell script that is found as ffmpeg
 * because its folder comes first in the PATH. The video's file name decides what the script does:
 * end, go on forever, hang or fail. Each run that gets past the script's first check notes its
 * process id in a file. Dispose waits until those processes are gone and then deletes the folder.
 */
using System.IO;
using System.Linq;
using System.Threading;
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Platform;
using Orrin.Framework.Tests;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Presentation;

/// <summary>Videos, with a small script in place of ffmpeg that writes the same format.</summary>
public sealed class VideoTests : PanelFixture
{
    /// <summary>A frame has 4 × 2 pixels, and a second ten frames.</summary>
    private const string Script = """
        #!/bin/sh
        case "$*" in *f32le*) exit ;; esac
        echo $$ >> "${0%/*}/processes"
        case "$*" in
          *broken*) echo 'Invalid data' >&2; exit 1 ;;
          *stuck*) exec sleep 60 ;;
        esac
        printf 'YUV4MPEG2 W4 H2 F10:1 Ip A1:1 C420jpeg\n'
        left=10
        while [ $left -gt 0 ]; do
          printf 'FRAME\n............' || exec sleep 60
          case "$*" in *endless*) ;; *) left=$((left - 1)) ;; esac
        done
        """;

    private readonly string _folder = Directory.CreateTempSubdirectory("video").FullName;
    private readonly string _path = Environment.GetEnvironmentVariable("PATH")!;
    private readonly LogCapture _log = new();

    public VideoTests()
    {
        AuthoredTables.Register();
        // A run whose arguments contain f32le ends without output. Otherwise the script writes
        // frames of 12 bytes: 4 × 2 for brightness and 2 × 1 for each of the two colour planes,
        // which C420 halves both ways. Ten frames at ten per second make the short video last one
        // second.
        File.WriteAllText(FileOf("ffmpeg"), Script);
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(FileOf("ffmpeg"), UnixFileMode.UserRead | UnixFileMode.UserExecute);
        Environment.SetEnvironmentVariable("PATH", $"{_folder}:{_path}");
    }

    public override void Dispose()
    {
        base.Dispose();
        _log.Dispose();
        Environment.SetEnvironmentVariable("PATH", _path);
        // Must come before the folder is deleted, because the list of process ids lies in it. A
        // video that leaves its process running fails here after five seconds.
        Assert.True(SpinWait.SpinUntil(AreProcessesGone, TimeSpan.FromSeconds(5)), "a process is still running");
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>
    /// The numbers are the expected starts and the seconds until the end. The short video ends by
    /// itself after 1 second. The endless one is cut off after 9, and so is the stuck one, which
    /// never shows a picture and so never starts. Broken and missing files end at once.
    /// </summary>
    [Theory]
    [InlineData("short", true, 1, 1)]
    [InlineData("endless", false, 1, 9)]
    [InlineData("stuck", true, 0, 9)]
    [InlineData("broken", true, 0, 0)]
    [InlineData("missing", true, 0, 0)]
    public void EndsForAnyFile(string name, bool canSkip, int expectedStarts, double seconds)
    {
        if (name != "missing")
            File.WriteAllText(FileOf(name), "");
        // The stuck script sleeps for a minute, so waiting for workers would hold up the test. For
        // the others, waiting keeps the test's clock from running ahead of the real process.
        World.Bundles.WaitsForWorkers = name != "stuck";
        int started = 0, ended = 0;
        double startTime = World.Clock.RealTime;
        Instance.Get<MediaCtrl>()!.StartPlayMdeia(FileOf(name), () => started++, () => ended++, canSkip);
        // The limit of 20 seconds lets a video that never ends fail the check below instead of
        // looping forever.
        while (ended == 0 && World.Clock.RealTime < startTime + 20)
            World.Step(1 / 60.0);
        Assert.Equal(seconds, World.Clock.RealTime - startTime, 0.2);
        // Ending a video that is already over must not call back a second time, as the count of 1
        // shows.
        Instance.Get<MediaCtrl>()!.EndPlay();
        Assert.Equal((expectedStarts, 1), (started, ended));
    }

    [Fact]
    public void SkippingEndsOnlyTheVideoAndStoppingTheCutsceneEndsBoth()
    {
        File.WriteAllText(FileOf("endless"), "");
        SequenceControl.StarCG(CGMode.Single, new TplCG { ID = 1, Resource = "Rong" });
        while (!SequenceControl.isPlaying)
            FinishLoading();
        // Escape and the click end just the video, which the first line of the next turn confirms:
        // the cutscene plays again. Stopping the cutscene comes last because it ends both.
        foreach (var skip in (Action[])[() => PressKey(Key.Escape), () => ClickAt(new(1100, 610)), () => SequenceControl.StopAllCG(false)])
        {
            Assert.True(SequenceControl.isPlaying);
            SequenceControl.ShowVideo(FileOf("endless"));
            Wait(0.1);
            SequenceControl.ShowVideo(FileOf("endless")); // replaces the first
            Wait(0.5);
            // While a video plays, the cutscene is paused and both cameras have an empty mask, so
            // neither the scene nor the interface is drawn.
            Assert.Equal((true, false, 0, 0),
                (Instance.Get<MediaCtrl>()!.IsPlaying, SequenceControl.isPlaying, MainCamera.Mask, UIManager.GetCurrentCamera()!.Mask));
            skip();
            Assert.False(Instance.Get<MediaCtrl>()!.IsPlaying);
            Assert.NotEqual(0, UIManager.GetCurrentCamera()!.Mask);
        }

        Assert.False(SequenceControl.isTotlePlaying);
        Wait(2);
    }

    [Fact]
    public void QuestionsDuringAVideoAreShownAfterwards()
    {
        File.WriteAllText(FileOf("endless"), "");
        SequenceControl.ShowVideo(FileOf("endless"));
        Wait(0.5);
        int answers = 0;
        SystemPrompt.ShowMsgBox("", "The server is gone", funOk: _ => answers++, isLasting: true);
        Wait(1);
        // Escape must end the video and not answer the question hidden behind it, which is why the
        // click below gives the first and only answer.
        PressKey(Key.Escape);
        Wait(1);
        Click(nameof(SystemPrompt), "TweenRoot/Buttons/sure");
        Assert.Equal(1, answers);
    }

    private string FileOf(string name) => Path.Combine(_folder, name);

    /// <summary>
    /// On Linux a directory under /proc exists as long as its process does. Without the file no id
    /// was noted, so there is nothing to wait for.
    /// </summary>
    private bool AreProcessesGone() =>
        !File.Exists(FileOf("processes")) || File.ReadLines(FileOf("processes")).All(static id => !Directory.Exists($"/proc/{id}"));
}
