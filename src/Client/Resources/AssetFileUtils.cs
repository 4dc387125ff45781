/*
 * Replaces files on disk: WriteLocalAsset deletes an existing file and then writes through
 * WriteLocalAssetWithoutDel, which creates the folder first. DeleteAsset and WriteLocalAsset log
 * I/O and access errors and return false, while the other two methods let them reach the caller.
 */
using System.IO;
using System.Text;

namespace Orrin.Client.Resources;

/// <summary>Writes and deletes downloaded assets.</summary>
public static class AssetFileUtils
{
    /// <summary>False when there was no such file, or it couldn't be deleted.</summary>
    public static bool DeleteAsset(string strFilePath)
    {
        if (!File.Exists(strFilePath))
            return false;
        try
        {
            File.Delete(strFilePath);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogError(error);
            return false;
        }
    }

    /// <summary>Writes a text or bytes.</summary>
    public static void WriteFile(string filePath, object data) =>
        File.WriteAllBytes(filePath, data is string text ? Encoding.UTF8.GetBytes(text) : (byte[])data);

    public static bool WriteLocalAsset(string strPath, byte[] bytes)
    {
        try
        {
            // An old file that can't be deleted stops the write, and the result is false.
            return (!File.Exists(strPath) || DeleteAsset(strPath)) && WriteLocalAssetWithoutDel(strPath, bytes);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogError("WriteLocalAsset", error);
            return false;
        }
    }

    public static bool WriteLocalAssetWithoutDel(string strPath, byte[] bytes)
    {
        // GetFullPath gives a bare file name a folder too; otherwise GetDirectoryName would return
        // an empty string, which CreateDirectory rejects.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(strPath))!);
        WriteFile(strPath, bytes);
        return true;
    }
}
