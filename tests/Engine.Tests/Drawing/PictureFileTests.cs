/*
 * Tests reading and writing PNG files against an independent library. Generated pixels are written
 * by that library and decoded by the engine, then encoded by the engine and decoded by the
 * library. Damaged files must give null and one report each.
 */
using System.IO;
using Orrin.Engine.Drawing;
using StbImageSharp;
using StbImageWriteSharp;
using ColorComponents = StbImageWriteSharp.ColorComponents;

namespace Orrin.Engine.Tests.Drawing;

public sealed class PictureFileTests
{
    /// <summary>
    /// The sides differ, so that swapped sides or a wrong row length would show.
    /// </summary>
    private const int Width = 37, Height = 41;

    /// <summary>Gradients, noise and plain areas, so that the writer uses all row filters.</summary>
    [Theory]
    [InlineData(ColorComponents.Grey)]
    [InlineData(ColorComponents.RedGreenBlue)]
    [InlineData(ColorComponents.RedGreenBlueAlpha)]
    public void ReadsAndWritesPngFiles(ColorComponents kind)
    {
        int channels = (int)kind;
        // A fixed seed gives the same noise in every run.
        var random = new Random(2);
        byte[] pixels = new byte[Width * Height * channels];
        for (int i = 0; i < pixels.Length; i++)
        {
            // With three channels, byte 115 belongs to pixel 38, which is x = 1, y = 1.
            int x = i / channels % Width, y = i / channels / Width;
            pixels[i] =
                (byte)(y < 10 ? x * 5 : y < 20 ? x * 3 + y * 7 + i % channels * 30 : y < 30 ? random.Next(256) : 90 + random.Next(3));
        }
        using var file = new MemoryStream();
        new ImageWriter().WritePng(pixels, Width, Height, kind, file);

        var picture = Texture.Decode(file.ToArray())!;
        Assert.Equal((Width, Height), (picture.Width, picture.Height));
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
            {
                var pixel = pixels.AsSpan((y * Width + x) * channels, channels);
                // Grey files have one channel, which is expected in all three colours. Without an
                // alpha channel the pixel is opaque.
                byte red = pixel[0], green = channels == 1 ? red : pixel[1], blue = channels == 1 ? red : pixel[2];
                Assert.Equal(Color.FromBytes(red, green, blue, channels == 4 ? pixel[3] : byte.MaxValue),
                    picture.GetPixel(x, Height - 1 - y));
            }

        // Other decoders can read our files.
        byte[] copy = ImageResult.FromMemory(picture.EncodePng(), StbImageSharp.ColorComponents.RedGreenBlueAlpha).Data;
        // Files start with the top row but GetPixel counts from the bottom, so row 0 of the file
        // is y = 40.
        for (int i = 0; i < Width * Height; i++)
            Assert.Equal(picture.GetPixel(i % Width, Height - 1 - (i / Width)),
                Color.FromBytes(copy[i * 4], copy[(i * 4) + 1], copy[(i * 4) + 2], copy[(i * 4) + 3]));
    }

    [Fact]
    public void RefusesDamagedFiles()
    {
        using var file = new MemoryStream();
        new ImageWriter().WritePng(new byte[Width * Height * 4], Width, Height, ColorComponents.RedGreenBlueAlpha, file);
        byte[] intact = file.ToArray();
        int faultCount = 0;
        void Count(string _) => faultCount++;
        Faults.Reported += Count;
        // An empty file, one that breaks off inside its header, and one that lacks its closing
        // chunk and some bytes before it.
        foreach (byte[] damaged in (byte[][])[[], intact[..20], intact[..^30]])
            Assert.Null(Texture.Decode(damaged));
        Faults.Reported -= Count;
        Assert.Equal(3, faultCount);
    }
}
