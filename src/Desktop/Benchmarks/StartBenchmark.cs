/*
 * Launches the game in an offscreen window and notes when the empty window, the first scene, the
 * tables, the login window and its scene are ready. Run puts an empty temporary folder in place of
 * the user's data. Measure then builds the first scene and drives the main loop itself, through
 * WaitUntil, from one milestone to the next. The times count from the program's start, so they are
 * running totals and not the lengths of the phases.
 */
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Runtime;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Desktop;

/// <summary>
/// How long a player waits for the login window, counted from the program's start. So this has to be the first benchmark. It uses an empty
/// folder for the user's data, as at the first launch.
/// </summary>
internal static class StartBenchmark
{
    private static readonly TimeSpan s_timeout = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Tables derived from TextData aren't counted. The wait for the tables ends when
    /// TemplateDataDic holds exactly this many.
    /// </summary>
    private static readonly int s_tableCount = TableSource.Assets.Keys.Count(table => !table.IsAssignableTo(typeof(TextData)));

    private static TimeSpan Elapsed => Stopwatch.GetElapsedTime(Program.StartTimestamp);

    /// <summary>On a busy machine, CPU time is more reliable than elapsed time.</summary>
    private static string Load => $"{MainThread.TotalProcessorTime.TotalSeconds:0.00} s of work for the main thread and {Environment.CpuUsage.TotalTime.TotalSeconds:0.00} s for all, {JitInfo.GetCompiledMethodCount()} methods compiled, {Environment.WorkingSet >> 20} MB in use";

    /// <summary>
    /// The thread with the lowest id is taken for the main one.
    /// </summary>
    private static ProcessThread MainThread => Process.GetCurrentProcess().Threads.Cast<ProcessThread>().MinBy(thread => thread.Id)!;

    public static string Run()
    {
        string ownData = Folders.UserData;
        string freshData = Directory.CreateTempSubdirectory("orrin").FullName;
        Folders.UserData = freshData;
        try
        {
            return Measure();
        }
        finally
        {
            Folders.UserData = ownData;
            Screen.TargetFrameRate = 0;
            // Measure has disposed of its services, painter and window by now, even after a
            // timeout, so the folder goes only after them.
            Directory.Delete(freshData, recursive: true);
        }
    }

    private static string Measure()
    {
        var preparation = new LaunchPreparation(remoteServer: null);
        using var window = new GameWindow(new("benchmark") { IsOffscreen = true, SkipsDrawing = true });
        window.Present();
        TimeSpan empty = Elapsed;
        var world = preparation.World;
        world.Input.Device = window;
        using var painter = new Painter(window, world);
        // Services can be null; then nothing is disposed of, and the uses below skip it.
        using var services = preparation.Services;
        // Lives outside WaitUntil, so that a hurry at the end of one wait still counts at the
        // start of the next.
        bool isHurried = false;
        TimeSpan begun = Elapsed;
        FirstScene.Build(services?.Profile);
        TimeSpan tables = WaitUntil(() => TemplateManager.TemplateDataDic.Count == s_tableCount);
        TimeSpan login = WaitUntil(() => UIManager.GetPanelScript<LoginPanel>() is { } panel && panel.IsShow() && panel.Node.Active);
        // Put together before the next wait, since Load reads its counters at this moment and is
        // read again for the scene.
        string result = $"start-up: empty window after {empty.TotalSeconds:0.00} s; first scene after {begun.TotalSeconds:0.00} s, {s_tableCount} tables after {tables.TotalSeconds:0.00} s, "
            + $"login window after {login.TotalSeconds:0.00} s, {Load}";
        TimeSpan scene = WaitUntil(() => Instance.Get<LoginStageLoader>().OrNull() is { IsLoaded: true });

        // Textures keep their pixels in main memory until they are drawn, and the last pictures may have been left out while loading.
        painter.IsPaused = false;
        world.Step(0);
        result += $"; its scene after {scene.TotalSeconds:0.00} s, {Load}, {GC.GetTotalMemory(forceFullCollection: true) >> 20} MB of it by objects";
        Stage.Close(world);
        return result;

        // Steps the game by the real time that has passed until the condition holds, and returns
        // the time since the program's start. A condition that already holds takes no step. The
        // limit counts from the program's start too, so all waits share one minute.
        TimeSpan WaitUntil(Func<bool> condition)
        {
            TimeSpan last = Elapsed, picture = last;
            while (!condition())
            {
                TimeSpan now = Elapsed;
                if (now > s_timeout)
                    throw new TimeoutException("the start doesn't get to its end; the log says why");
                window.ReadEvents();
                // During a hurry, pictures are left out until the interval since the last
                // presented one is over.
                painter.IsPaused = isHurried && now - picture < GameLoop.LoadingPictureInterval;
                world.Step((now - last).TotalSeconds);
                services?.Step();
                last = now;
                // Read after the step but before CancelHurry, so that the next pass decides by the
                // hurry of this one.
                isHurried = Screen.IsHurried;
                if (painter.IsPaused)
                {
                    Screen.CancelHurry();
                    continue;
                }
                window.Present();
                picture = now;
            }

            return Elapsed;
        }
    }
}
