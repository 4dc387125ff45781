using System.Buffers;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.IO;
using System.Linq;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;

namespace Orrin.Engine.Video;

/// <summary>Lets ffmpeg decode the pictures or the sound of a file into blocks of equal size, a little ahead of the reader.</summary>
internal sealed class Decoder
{
    private readonly Channel<byte[]> _blocks;

    /// <param name="outputArguments">The arguments of ffmpeg for its output.</param>
    /// <param name="readHeader">Reads the header, and returns the size of each block in bytes; 0 if there are none.</param>
    /// <param name="maxBlocks">How many blocks are decoded in advance.</param>
    public Decoder(string file, string[] outputArguments, Func<Stream, int> readHeader, int maxBlocks, CancellationToken cancellation)
    {
        _blocks = Channel.CreateBounded<byte[]>(maxBlocks);
        Task.Run(() => Decode(file, outputArguments, readHeader, cancellation), CancellationToken.None);
    }

    /// <summary>The path of ffmpeg on the player's machine; null if it isn't in PATH.</summary>
    public static string? Program => (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
        .Where(Path.IsPathFullyQualified)
        .Select(static folder => Path.Combine(folder, OperatingSystem.IsWindows() ? "ffmpeg.exe" : "ffmpeg"))
        .FirstOrDefault(File.Exists);

    /// <summary>Whether no more blocks will come, and all have been read.</summary>
    public bool IsOver => _blocks.Reader.Completion.IsCompleted;

    /// <summary>Whether a block can be read, or none will follow.</summary>
    public bool IsReady => IsOver || _blocks.Reader.TryPeek(out _);

    /// <summary>The first error message, or null.</summary>
    public string? Fault { get; private set; }

    /// <summary>The caller returns the block to the shared array pool.</summary>
    public bool TryRead([NotNullWhen(true)] out byte[]? block) => _blocks.Reader.TryRead(out block);

    private async Task Decode(string file, string[] outputArguments, Func<Stream, int> readHeader, CancellationToken cancellation)
    {
        try
        {
            using var ffmpeg = Start(file, outputArguments);
            using var registration = cancellation.Register(ffmpeg.Kill);
            try
            {
                await Read(ffmpeg, readHeader, cancellation);
            }
            finally
            {
                ffmpeg.Kill();
            }
        }
        catch (Exception error)
        {
            Fault ??= error.Message;
        }
        finally
        {
            _blocks.Writer.Complete();
        }
    }

    private static Process Start(string file, string[] outputArguments)
    {
        // Only formats that contain the whole video are allowed: playlists, whatever their files are called, could refer to other files and
        // addresses. Each thread takes memory, and two are fast enough.
        string[] arguments =
        [
            "-nostdin", "-loglevel", "error", "-threads", "2", "-protocol_whitelist", "file", "-format_whitelist", "mov,matroska",
            "-i", "file:" + file, .. outputArguments, "pipe:1",
        ];
        return Process.Start(new ProcessStartInfo(Program!, arguments)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,
        })!;
    }

    private async Task Read(Process ffmpeg, Func<Stream, int> readHeader, CancellationToken cancellation)
    {
        ffmpeg.ErrorDataReceived += (_, line) => Fault ??= line.Data;
        ffmpeg.BeginErrorReadLine();
        await using var output = ffmpeg.StandardOutput.BaseStream;
        int size = readHeader(output);
        while (size > 0)
        {
            byte[] block = ArrayPool<byte>.Shared.Rent(size);
            if (await output.ReadAtLeastAsync(block.AsMemory(0, size), size, throwOnEndOfStream: false, cancellation) < size)
                break;
            await _blocks.Writer.WriteAsync(block, cancellation);
        }

        await ffmpeg.WaitForExitAsync(cancellation);
    }
}
