using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>
/// Tells whether a bundle's file is the one that the version list describes; damage inside a bundle would otherwise show as wrong or
/// missing assets. A file is read through once, by a worker, and then trusted until it changes.
/// </summary>
internal static class BundleCheck
{
    /// <summary>Answers at once for a file that is known, otherwise in a later frame.</summary>
    public static void Run(VersionAssetData asset, string path, Action<bool> isSound)
    {
        var file = new FileInfo(path);
        if (!file.Exists)
        {
            isSound(false);
            return;
        }

        string stamp = $"{asset.Md5} {file.Length} {file.LastWriteTimeUtc.Ticks}";
        if (Preferences.GetText(KeyOf(asset.Name)) == stamp)
        {
            isSound(true);
            return;
        }

        string digest = "";
        World.Current.Bundles.Run(() => digest = FileUtils.GetFileMd5(path), () => digest).Then(_ =>
        {
            if (digest == asset.Md5)
                Preferences.Set(KeyOf(asset.Name), stamp);
            isSound(digest == asset.Md5);
        });
    }

    /// <summary>Has a bundle read through again at its next opening: disks also lose bits without touching a file's date.</summary>
    public static void Doubt(string bundleName) => Preferences.Delete(KeyOf(bundleName));

    private static string KeyOf(string bundleName) => "Checked " + bundleName;
}
