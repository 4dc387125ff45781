/*
 * Stores a scene as a run of blobs, each an int byte count followed by that many packed bytes: the
 * settings, the lightmap folder, then x, y and a blob for each region. UnZip reads them in the
 * order in which Zip writes them, so both must change together. No region count is stored;
 * unpacking goes on to the end of the file.
 */
using System.IO;
using Orrin.Client.Resources;
using Orrin.Engine.Platform;

namespace Orrin.Client.Scene.Editing;

/// <summary>Packs a scene's settings, lightmaps and regions into one file, and unpacks such a file.</summary>
public static class SceneZip
{
    // The regions that are packed.
    public static int startRegX { get; set; } = -1;

    public static int startRegY { get; set; } = -1;

    /// <summary>
    /// Both ends are included, so -1 to 1 on each axis packs 3 × 3 = 9 regions.
    /// </summary>
    public static int endRegX { get; set; } = 1;

    public static int endRegY { get; set; } = 1;

    /// <param name="scenePath">The scene's folder.</param>
    public static void Zip(string scenePath, string zipfilePath)
    {
        using var writer = new BinaryWriter(File.Create(zipfilePath));
        using (var scene = File.OpenRead(Path.Combine(scenePath, "Scene.bytes")))
            WriteBlob(writer, packed => StreamZip.Zip(scene, packed.BaseStream));
        WriteFolder(writer, Path.Combine(scenePath, "Lightmap"));
        for (int x = startRegX; x <= endRegX; x++)
            for (int y = startRegY; y <= endRegY; y++)
            {
                writer.Write(x);
                writer.Write(y);
                WriteFolder(writer, Path.Combine(scenePath, $"{x}_{y}"));
            }
    }

    /// <summary>Unpacks a scene into the user's data folder.</summary>
    public static void UnZip(string zipfile, int sceneID)
    {
        string folder = Path.Combine(Folders.UserData, "AssetData", "Scenes", $"{sceneID}");
        LogSystem.Log("unzip scene file into ->", folder);
        Directory.CreateDirectory(folder);
        using var reader = new BinaryReader(File.OpenRead(zipfile));
        using (var scene = File.Create(Path.Combine(folder, "Scene.bytes")))
            StreamZip.Unzip(new MemoryStream(ReadBlob(reader)), scene);
        StreamZip.MultiUnzip(ReadBlob(reader), Path.Combine(folder, "Lightmap"));
        while (reader.BaseStream.Position < reader.BaseStream.Length)
        {
            // The numbers are read from left to right, x before y as written, so -1 and 0 give the
            // folder "-1_0".
            string region = $"{reader.ReadInt32()}_{reader.ReadInt32()}";
            StreamZip.MultiUnzip(ReadBlob(reader), Path.Combine(folder, region));
        }
    }

    /// <summary>
    /// The folder has to exist, as GetFiles throws for a missing one.
    /// </summary>
    private static void WriteFolder(BinaryWriter writer, string folder) =>
        WriteBlob(writer, packed => StreamZip.MultiZip(Directory.GetFiles(folder), packed));

    private static void WriteBlob(BinaryWriter writer, Action<BinaryWriter> pack)
    {
        // The length goes before the bytes but is known only after packing, so the blob is built
        // in memory first.
        using var bytes = new MemoryStream();
        using var packed = new BinaryWriter(bytes);
        pack(packed);
        packed.Flush();
        writer.Write((int)bytes.Length);
        // GetBuffer returns the whole backing array, which can be longer than its content, hence
        // the explicit length.
        writer.Write(bytes.GetBuffer(), 0, (int)bytes.Length);
    }

    private static byte[] ReadBlob(BinaryReader reader) => reader.ReadBytes(reader.ReadInt32());
}
