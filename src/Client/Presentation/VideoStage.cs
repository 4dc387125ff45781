/*
 * Loads the settings, then passes a full path to SequenceControl.ShowVideo: the argument's, or
 * that of a clip which Make creates with the program found. Without a program it only shows a
 * message.
 */
using System.Diagnostics;
using System.IO;
using Orrin.Engine.Platform;
using Orrin.Engine.Video;

namespace Orrin.Client.Presentation;

/// <summary>Plays a test video as cutscenes do; "--stage 'Video FILE'" plays any other file.</summary>
public sealed class VideoStage : PanelStage
{
    protected override void Open()
    {
        SystemSetting.LoadDefaultConfig();
        if (VideoPlayer.Program is { } program)
            SequenceControl.ShowVideo(Argument.Length > 0 ? Path.GetFullPath(Argument) : Make(program));
        else
            SystemPrompt.ShowMsgBox(strContent: "Videos show once the program ffmpeg is there.");
    }

    private static string Make(string program)
    {
        // CreateDirectory also accepts an existing folder, so the stage can be opened repeatedly.
        string file = Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.Packaged, "../pictures")).FullName, "video.mp4");
        // Without -y, ffmpeg would not overwrite the clip of an earlier run.
        using var making = Process.Start(program,
        [
            "-nostdin", "-loglevel", "error", "-y", "-f", "lavfi", "-i", "testsrc2=1280x720:25:5",
            "-f", "lavfi", "-i", "sine=440:4:48000:5",
            "-vf", "scale=out_color_matrix=bt709", "-c:v", "mpeg4", "-q:v", "4", "-c:a", "aac", file,
        ]);
        // Waits, because the caller plays the file right after.
        making.WaitForExit();
        return file;
    }
}
