using System.Diagnostics;
using System.Text;

namespace Orrin.Framework.Tools;

public static class Helper
{
    /// <summary>The call stack from the caller's caller on, one line per frame: file, class and line number.</summary>
    public static string GetCallStack(int maxDepth)
    {
        var trace = new StackTrace(skipFrames: 1, fNeedFileInfo: true);
        var lines = new StringBuilder();
        for (int i = 1; i < Math.Min(maxDepth, trace.FrameCount); i++)
        {
            StackFrame frame = trace.GetFrame(i)!;
            lines.Append($"{frame.GetFileName()}[{frame.GetMethod()?.DeclaringType?.Name}]({frame.GetFileLineNumber()})\r\n");
        }
        return lines.ToString();
    }
}
