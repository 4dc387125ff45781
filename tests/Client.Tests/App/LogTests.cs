using System.IO;
using System.Linq;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Tests.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.App;

/// <summary>The log's files.</summary>
public sealed class LogTests : PanelFixture
{
    /// <summary>The first file may have been deleted when somebody looks for the cause of an error that repeats.</summary>
    [Fact]
    public void EachFileHasTheTraceOfARepeatedErrorOnce()
    {
        var console = LogSystem.Output;
        LogSystem.Output = static (_, _) => { };
        var log = new Node("log").AddComponent<LogRedirect>();
        Write("it fails\n  at a place", "it fails\n  at a place");
        Thread.Sleep(1100); // Files are named after the second in which they begin.
        Write(new string('x', 5_000_000));
        Write("it fails\n  at a place", "it fails\n  at a place");
        log.Node.DestroyNow();
        LogSystem.Output = console;

        Assert.Equal([1, 1], Directory.GetFiles(Folders.UserData, "Message*.Log")
            .Select(static file => File.ReadAllText(file).Split("at a place").Length - 1));

        void Write(params string[] lines)
        {
            foreach (string line in lines)
                LogSystem.Output(EnumLogLevel.Warning, line);
            World.Step(0.1);
        }
    }
}
