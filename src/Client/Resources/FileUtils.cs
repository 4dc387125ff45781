using System.IO;
using System.Security.Cryptography;
using System.Text;

namespace Orrin.Client.Resources;

/// <summary>Small helpers, most of them for files.</summary>
public static class FileUtils
{
    private const long TicksOfFiveMinutes = 3_000_000_000;

    public static string StringBuilder(params object?[]? args) => string.Concat(args ?? []);

    /// <summary>
    /// A number that changes every five minutes. As a part of an address, it keeps caches on the way from answering with old content.
    /// </summary>
    public static string GetHttpReqPlus() => $"{DateTime.Now.Ticks / TicksOfFiveMinutes}";

    public static bool Exists(string? fileName) => !string.IsNullOrWhiteSpace(fileName) && File.Exists(fileName);

    /// <summary>The digest in capitals. Each byte lacks its leading zero, so it may be shorter than 32 digits.</summary>
    public static string GetStringMd5(string strValue) => GetByteMd5(Encoding.UTF8.GetBytes(strValue));

    /// <inheritdoc cref="GetStringMd5"/>
    public static string GetByteMd5(byte[] bytes) => string.Concat(MD5.HashData(bytes).Select(part => part.ToString("X")));

    /// <summary>The digest in 32 lower-case digits; empty if the file is missing.</summary>
    public static string GetFileMd5(string fileName)
    {
        if (!Exists(fileName))
            return "";
        using var stream = File.OpenRead(fileName);
        return GetMD5Hash(stream);
    }

    /// <summary>The digest of the rest of a stream in 32 lower-case digits; empty if reading fails.</summary>
    public static string GetMD5Hash(Stream rstream)
    {
        try
        {
            return Convert.ToHexStringLower(MD5.HashData(rstream));
        }
        catch (Exception error) when (error is IOException or ObjectDisposedException or NotSupportedException)
        {
            return "";
        }
    }

    public static bool CreateDir(string dirName)
    {
        try
        {
            Directory.CreateDirectory(dirName);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            LogSystem.LogError("Can not create dir:", dirName, " what:", error);
            return false;
        }
    }

    public static bool CreateFile(string fileName)
    {
        File.Open(fileName, FileMode.OpenOrCreate).Dispose();
        return true;
    }

    public static string? Read(string? fileName) => Exists(fileName) ? File.ReadAllText(fileName!) : null;

    public static byte[]? ReadBinary(string? fileName) => Exists(fileName) ? File.ReadAllBytes(fileName!) : null;

    public static string? ReadLine(string? fileName) => Exists(fileName) ? File.ReadLines(fileName!).FirstOrDefault() : null;

    /// <summary>Replaces the file's content. For an empty text it does nothing and returns false.</summary>
    public static bool Write(string fileName, string? content) =>
        !string.IsNullOrEmpty(content) && WriteBytes(fileName, Encoding.UTF8.GetBytes(content));

    public static bool WriteBytes(string fileName, byte[]? bytes)
    {
        if (bytes == null)
            return false;
        CheckWritable(fileName);
        File.WriteAllBytes(fileName, bytes);
        return true;
    }

    public static bool WriteLine(string fileName, string content)
    {
        CheckWritable(fileName);
        File.AppendAllText(fileName, content + Environment.NewLine);
        return true;
    }

    public static bool CopyDir(string? fromDir, string? toDir)
    {
        if (fromDir == null || toDir == null)
            throw new ArgumentException("参数为空");
        if (fromDir == toDir)
            throw new ArgumentException("两个目录都是" + fromDir);
        if (!Directory.Exists(fromDir))
            throw new DirectoryNotFoundException("目录fromDir=" + fromDir + "不存在");
        foreach (string file in Directory.GetFiles(fromDir, "*", SearchOption.AllDirectories))
        {
            string target = Path.Combine(toDir, Path.GetRelativePath(fromDir, file));
            CreateDir(Path.GetDirectoryName(target)!);
            File.Copy(file, target, overwrite: true);
        }

        return true;
    }

    public static bool DeleteFile(string? fileName)
    {
        if (!Exists(fileName))
            return false;
        File.Delete(fileName!);
        return true;
    }

    /// <summary>Deletes a folder. One that isn't empty is only deleted with <paramref name="onlyDir"/>.</summary>
    public static bool DeleteDir(string? dir, bool onlyDir)
    {
        if (string.IsNullOrWhiteSpace(dir))
            throw new ArgumentException("目录dir=" + dir + "不存在");
        if (!Directory.Exists(dir) || (!onlyDir && Directory.EnumerateFileSystemEntries(dir).Any()))
            return false;
        Directory.Delete(dir, recursive: true);
        return true;
    }

    /// <summary>Whether any subfolder has a file with that name. The folder itself isn't searched.</summary>
    public static bool FindFile(string? dir, string? fileName) =>
        !string.IsNullOrWhiteSpace(dir) && !string.IsNullOrWhiteSpace(fileName) && Directory.Exists(dir)
        && Directory.EnumerateDirectories(dir, "*", SearchOption.AllDirectories)
            .Any(subfolder => File.Exists(Path.Combine(subfolder, fileName)));

    public static string DirectorToUrl(string path) => "file://" + path;

    private static void CheckWritable(string fileName)
    {
        if (File.Exists(fileName) && File.GetAttributes(fileName).HasFlag(FileAttributes.ReadOnly))
            throw new UnauthorizedAccessException("文件fileName=" + fileName + "是只读文件不能写入!");
    }
}
