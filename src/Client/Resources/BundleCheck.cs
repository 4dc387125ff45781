using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>
/// Checks that a bundle's file is the one that the version list describes. Damage inside a bundle would otherwise show as wrong or missing
/// assets. A worker reads the file. If it is sound, it isn't read again until it changes or an asset in it can't be loaded.
/// </summary>
internal static class BundleCheck
{
    /// <summary>Calls back at once if the file is missing or is known to be sound, otherwise in a later frame.</summary>
    public static void Run(VersionAssetData asset, string path, Action<bool> onChecked)
    {
        var file = new FileInfo(path);
        if (!file.Exists)
        {
            onChecked(false);
            return;
        }

        string stamp = $"{asset.Md5} {file.Length} {file.LastWriteTimeUtc.Ticks}";
        if (Preferences.GetText(KeyOf(asset.Name)) == stamp)
        {
            onChecked(true);
            return;
        }

        string digest = "";
        World.Current.Bundles.Run(() => digest = FileUtils.GetFileMd5(path), () => digest).Then(_ =>
        {
            if (digest == asset.Md5)
                Preferences.Set(KeyOf(asset.Name), stamp);
            onChecked(digest == asset.Md5);
        });
    }

    /// <summary>Lets a bundle be checked again when it is opened next. Disks may also lose data without a new date on the file.</summary>
    public static void CheckAgain(string bundleName) => Preferences.Delete(KeyOf(bundleName));

    private static string KeyOf(string bundleName) => "Checked " + bundleName;
}
