using System.IO;

namespace Orrin.Packer.Publishing;

/// <summary>What a published program needs beside it: the store as it is now, and the licences.</summary>
internal static class Publication
{
    public static void Complete(string folder, string store, string packages)
    {
        File.WriteAllText(Path.Combine(folder, "Licences.txt"), Licences.Collect(Path.Combine(folder, "Orrin.deps.json"), packages));
        string assets = Path.Combine(folder, "assets");
        if (Directory.Exists(assets))
            Directory.Delete(assets, recursive: true);
        foreach (string file in StoreWriter.FilesOf(store, PackRun.ReadManifest(store)))
        {
            string copy = Path.Combine(assets, Path.GetRelativePath(store, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
