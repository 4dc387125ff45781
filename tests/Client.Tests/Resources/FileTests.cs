/*
 * Tests the helpers below the asset loader: reading a zip entry through a small buffer, replacing
 * and searching files, packing archives, and mapping resource types to suffixes. xUnit creates an
 * instance of the class for each test, so each one works in a temporary folder of its own.
 * Generated contents derive each byte from its index, so that a wrong offset shows as a wrong
 * value.
 */
using System.IO;
using System.IO.Compression;
using System.Linq;
using Orrin.Client.Resources;

namespace Orrin.Client.Tests.Resources;

public sealed class FileTests
{
    private readonly string _folder = Directory.CreateTempSubdirectory("files").FullName;

    [Fact]
    public void TheZipReaderCanSeekBackWithinItsBuffer()
    {
        byte[] content = [.. Enumerable.Range(0, 100).Select(number => (byte)number)];
        string file = Path.Combine(_folder, "scene");
        using (var archive = ZipFile.Open(file, ZipArchiveMode.Create))
        using (var entry = archive.CreateEntry("Scene.bytes").Open())
            entry.Write(content);

        // The buffer of 8 bytes is much smaller than the 100 bytes of content, so the limit for
        // seeking back is reached quickly.
        using var reader = new ZipReader(file, "Scene.bytes", null, 8);
        byte[] buffer = new byte[20];
        reader.ReadExactly(buffer, 0, 20);
        // Moves from 20 to 12. Byte n has the value n, so the next byte read is 12.
        reader.Position -= 8;
        Assert.Equal(12, reader.ReadByte());
        // Starts at 13 after the single byte and ends at 23.
        reader.ReadExactly(buffer, 0, 10);
        Assert.Equal(content[13..23], buffer[..10]);
        // Nine bytes back is one more than the buffer allows, and seeking forward is refused even
        // by one byte.
        Assert.Throws<IOException>(() => reader.Position -= 9);
        Assert.Throws<IOException>(() => reader.Position += 1);
        Assert.Equal(100, reader.Length);
        // Entry names are case-sensitive. A missing entry or file doesn't throw: the reader just
        // can't read, or returns -1 as at the end of a stream.
        Assert.False(new ZipReader(file, "scene.bytes", null, 8).CanRead);
        Assert.Equal(-1, new ZipReader(file + "x", "Scene.bytes", null, 8).ReadByte());
    }

    [Fact]
    public void WritingReplacesALongerFileCompletely()
    {
        string file = Path.Combine(_folder, "text");
        // Has more characters than the second text, so a tail would remain if the file were not
        // cut.
        FileUtils.Write(file, "longer 名");
        FileUtils.Write(file, "short");
        Assert.Equal("short", FileUtils.Read(file));
        Assert.Equal(32, FileUtils.GetFileMd5(file).Length);
        // The file lies directly in _folder, yet a search has to start one folder higher to find
        // it.
        Assert.False(FileUtils.FindFile(_folder, "text"));
        Assert.True(FileUtils.FindFile(Path.GetDirectoryName(_folder), "text"));
    }

    [Fact]
    public void UnpacksFilesButNotOutsideTheirFolder()
    {
        string[] files = [Path.Combine(_folder, "long 名"), Path.Combine(_folder, "empty")];
        // Each value comes three times and wraps after 255, which gives a long, compressible file.
        // The second file covers the length zero.
        File.WriteAllBytes(files[0], [.. Enumerable.Range(0, 100_000).Select(number => (byte)(number / 3))]);
        File.WriteAllBytes(files[1], []);
        var archive = new MemoryStream();
        StreamZip.MultiZip(files, new BinaryWriter(archive));

        string target = Path.Combine(_folder, "unpacked");
        StreamZip.MultiUnzip(archive.ToArray(), target);
        Assert.All(files, file => Assert.Equal(File.ReadAllBytes(file), File.ReadAllBytes(Path.Combine(target, Path.GetFileName(file)))));
        // A handmade archive whose entry has the three-character name "../", which would lead out
        // of the target folder.
        Assert.Throws<InvalidDataException>(() => StreamZip.MultiUnzip([3, .. "../"u8, 0, 0, 0, 0], target));

        var packed = new MemoryStream();
        StreamZip.Zip(new MemoryStream([1, 2, 3]), packed);
        // Pins the start of the packed form, so a change of format fails here. The nine bytes kept
        // below end within it, and unpacking must report that instead of returning nothing.
        Assert.Equal([0x5D, 0, 0, 0x80, 0, 3, 0, 0, 0, 0, 0, 0, 0], packed.ToArray()[..13]);
        Assert.Throws<InvalidDataException>(() => StreamZip.Unzip(new MemoryStream(packed.ToArray()[..9]), new MemoryStream()));
    }

    [Fact]
    public void ConvertsBetweenTypesAndSuffixes()
    {
        // Values without a suffix and undefined ones such as 99 give ".none". The way back is
        // case-sensitive and accepts null.
        Assert.Equal([".none", ".orrin", ".none", ".none"],
            new[] { 0, 12, 16, 99 }.Select(kind => ResourceManagerEx.GetTypeSuffix((TYPERES)kind)));
        Assert.Equal([TYPERES.ETE_PREFAB, TYPERES.ETE_UNDEFINE, TYPERES.ETE_UNDEFINE],
            new[] { "prefab", "Prefab", null }.Select(ResourceManagerEx.GetTypeSuffix));
        ResourceDefine.SetLanguage((ResourceDefine.LanguageType)2);
        // An undefined language must not leave the path without a valid folder.
        ResourceDefine.SetLanguage((ResourceDefine.LanguageType)99);
        Assert.Equal("Configs/Tables/Language/china/", ResourceDefine.LanguagePath);
    }
}
