using System.IO;
using System.Runtime.CompilerServices;

namespace Orrin.Framework.Tools;

/// <summary>The framework's own small log. By default it writes to a file.</summary>
public static class Log
{
    private const string FileName = "Error.log";

    private static FnLogImp? s_logFunc = WriteLog;
    private static StreamWriter? s_streamWriter;

    public delegate void FnLogImp(string line);

    /// <summary>Redirects the log, or turns it off with null.</summary>
    public static void SetLogFunction(FnLogImp? function) => s_logFunc = function;

    public static void Trace(string text) => Write(":", text);

    public static void Error(string text) => Write("Error:", text);

    public static void Warning(string text) => Write("Warning:", text);

    public static void Excep(Exception exception) => Write("Exception:", exception.ToString());

    public static void WriteLog(string line) => GetWriter().WriteLine(line);

    /// <summary>The log file, which starts empty each time it is opened.</summary>
    public static StreamWriter GetWriter() => s_streamWriter ??= new StreamWriter(FileName) { AutoFlush = true };

    public static void CloseFile()
    {
        s_streamWriter?.Dispose();
        s_streamWriter = null;
    }

    private static void Write(string level, string text, [CallerMemberName] string operation = "")
    {
        try
        {
            s_logFunc?.Invoke($"{nameof(Log)}{operation}{level}{text}");
        }
        catch (Exception)
        {
            // An exception in the log must not reach the caller.
        }
    }
}
