/*
 * Turns float channels into the bytes of an Ogg Vorbis file, all in memory. Write first puts a
 * lead-in before the samples, then sends three header packets and the audio through one OggStream.
 * Samples become packets in the encoder, packets become pages in the stream, and pages are
 * appended to the file. The headers must come first, and the end of the stream last.
 */
using System.IO;
using OggVorbisEncoder;

namespace Orrin.Packer.Sounds;

/// <summary>
/// Encodes samples as an Ogg Vorbis file. It always has two channels, since the game's decoder can't read a single channel at the full
/// sample rate.
/// </summary>
internal static class VorbisWriter
{
    private const int SamplesPerWrite = 1024;
    private const float Quality = 0.4f;

    /// <summary>Decoders skip the first half block.</summary>
    private const int SkippedSamples = 1024;

    /// <param name="loops">The end leads into the beginning.</param>
    public static byte[] Write(float[][] channels, int rate, bool loops)
    {
        // With one channel, [0] and [^1] are the same, so it is heard on both sides. The caller's
        // arrays stay unchanged.
        channels = [Extend(channels[0], loops), Extend(channels[^1], loops)];
        using var file = new MemoryStream();
        var info = VorbisInfo.InitVariableBitRate(channels.Length, rate, Quality);
        var pages = new OggStream(serialNumber: 1);
        pages.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        pages.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        pages.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        // Flushing here ends the page, so that audio begins on a new one, as Vorbis in Ogg
        // demands.
        WritePages(pages, file, isEnd: true);

        var encoder = ProcessingState.Create(info);
        int length = channels[0].Length;
        for (int start = 0; start < length; start += SamplesPerWrite)
        {
            // The last block may be shorter: 2500 samples are written as 1024, 1024 and 452.
            encoder.WriteData(channels, Math.Min(SamplesPerWrite, length - start), start);
            WritePackets(encoder, pages, file);
        }

        encoder.WriteEndOfStream();
        WritePackets(encoder, pages, file);
        // Forces out what is left in a page that isn't full.
        WritePages(pages, file, isEnd: true);
        return file.ToArray();
    }

    private static float[] Extend(float[] samples, bool loops)
    {
        float[] extended = new float[samples.Length + SkippedSamples];
        samples.CopyTo(extended, SkippedSamples);
        // The lead-in is the sound's own end, repeated if the sound is shorter. With 3000 samples
        // it takes 1976 to 2999; with 1000 it starts at 976 and still ends at 999. Without a loop
        // it stays silent.
        for (int i = 0; loops && i < SkippedSamples; i++)
            extended[i] = samples[(i - SkippedSamples % samples.Length + samples.Length) % samples.Length];
        return extended;
    }

    private static void WritePackets(ProcessingState encoder, OggStream pages, MemoryStream file)
    {
        // The encoder holds packets back until it has enough samples, so one write may yield none
        // or several.
        while (!pages.Finished && encoder.PacketOut(out var packet))
        {
            pages.PacketIn(packet);
            WritePages(pages, file, isEnd: false);
        }
    }

    /// <summary>
    /// Without isEnd, only pages that are full enough come out, and the rest waits for more
    /// packets.
    /// </summary>
    private static void WritePages(OggStream pages, MemoryStream file, bool isEnd)
    {
        while (pages.PageOut(out var page, isEnd))
        {
            file.Write(page.Header);
            file.Write(page.Body);
        }
    }
}
