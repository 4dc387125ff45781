using System.Buffers.Binary;
using System.IO;
using System.Linq;
using System.Text;
using SkiaSharp;

namespace Orrin.Packer.Importers;

/// <summary>The icon of the program, as Windows and macOS want it and, for the window, as a picture.</summary>
internal sealed class ProgramIconImporter : Importer
{
    private const int WindowIconSize = 128;

    private static readonly int[] s_icoSizes = [16, 24, 32, 48, 64, 256];

    /// <summary>The last four are for high-resolution displays.</summary>
    private static readonly (string Kind, int Size)[] s_icnsSizes =
        [("ic07", 128), ("ic08", 256), ("ic09", 512), ("ic10", 1024), ("ic11", 32), ("ic12", 64), ("ic13", 256)];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Program", ".svg");

    public override void Import(PackJob job)
    {
        string name = Path.GetFileNameWithoutExtension(job.Name);
        job.AddPlainFile(name + ".png", Draw(job, WindowIconSize));
        job.AddPlainFile(name + ".ico", ForWindows([.. s_icoSizes.Select(size => (size, Draw(job, size)))]));
        job.AddPlainFile(name + ".icns", ForMac([.. s_icnsSizes.Select(icon => (icon.Kind, Draw(job, icon.Size)))]));
    }

    private static byte[] Draw(PackJob job, int size)
    {
        using var picture = SvgPicture.Draw(job, job.Name, _ => size);
        return picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    /// <summary>An ICO file: a list of sizes and offsets, then the pictures.</summary>
    private static byte[] ForWindows((int Size, byte[] Picture)[] icons)
    {
        const short isIcon = 1, planes = 1, bits = 32;
        const int headLength = 6, rowLength = 16;
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write((short)0);
        writer.Write(isIcon);
        writer.Write((short)icons.Length);
        int offset = headLength + rowLength * icons.Length;
        foreach (var (size, picture) in icons)
        {
            // 0 stands for 256.
            writer.Write((byte)size);
            writer.Write((byte)size);
            writer.Write((short)0);
            writer.Write(planes);
            writer.Write(bits);
            writer.Write(picture.Length);
            writer.Write(offset);
            offset += picture.Length;
        }

        foreach (var (_, picture) in icons)
            writer.Write(picture);
        return file.ToArray();
    }

    /// <summary>An ICNS file: a block for each icon with its kind and length, all in a block of the same form.</summary>
    private static byte[] ForMac((string Kind, byte[] Picture)[] icons) =>
        MakeBlock("icns", [.. icons.SelectMany(icon => MakeBlock(icon.Kind, icon.Picture))]);

    private static byte[] MakeBlock(string kind, byte[] content)
    {
        byte[] length = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(length, kind.Length + length.Length + content.Length);
        return [.. Encoding.ASCII.GetBytes(kind), .. length, .. content];
    }
}
