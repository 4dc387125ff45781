using System.Buffers;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.IO;
using System.Linq;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;

namespace Orrin.Engine.Video;

/// <summary>
/// Has the program ffmpeg decode the pictures or the sound of a file into pieces of equal size. It stays a little ahead of whoever takes
/// them; neither the game nor the mixer ever waits for it.
/// </summary>
internal sealed class Decoder
{
    private readonly Channel<byte[]> _pieces;

    /// <param name="wanted">Arguments that say what comes out.</param>
    /// <param name="readHead">Reads what stands before the first piece, and answers how many bytes each has; 0 when there are none.</param>
    /// <param name="ahead">So many pieces are kept.</param>
    public Decoder(string file, string[] wanted, Func<Stream, int> readHead, int ahead, CancellationToken end)
    {
        _pieces = Channel.CreateBounded<byte[]>(ahead);
        Task.Run(() => Decode(file, wanted, readHead, end), CancellationToken.None);
    }

    /// <summary>Where the player's system finds ffmpeg; null when he doesn't have it.</summary>
    public static string? Program => (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
        .Where(Path.IsPathFullyQualified)
        .Select(static folder => Path.Combine(folder, OperatingSystem.IsWindows() ? "ffmpeg.exe" : "ffmpeg"))
        .FirstOrDefault(File.Exists);

    /// <summary>Everything was decoded and taken, or nothing more can be.</summary>
    public bool IsOver => _pieces.Reader.Completion.IsCompleted;

    /// <summary>A piece is there, or none will come.</summary>
    public bool IsReady => IsOver || _pieces.Reader.TryPeek(out _);

    /// <summary>What was wrong first, if anything.</summary>
    public string? Fault { get; private set; }

    /// <summary>Whoever takes a piece gives it back to the shared pool.</summary>
    public bool TryTake([NotNullWhen(true)] out byte[]? piece) => _pieces.Reader.TryRead(out piece);

    private async Task Decode(string file, string[] wanted, Func<Stream, int> readHead, CancellationToken end)
    {
        try
        {
            using var ffmpeg = Start(file, wanted);
            using var stop = end.Register(ffmpeg.Kill);
            try
            {
                await Read(ffmpeg, readHead, end);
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
            _pieces.Writer.Complete();
        }
    }

    private static Process Start(string file, string[] wanted)
    {
        // Playlists, whatever they are called, would lead to other files and addresses: only kinds that hold all of a film are read.
        // Each thread takes memory, and two keep up with any film.
        string[] arguments =
        [
            "-nostdin", "-loglevel", "error", "-threads", "2", "-protocol_whitelist", "file", "-format_whitelist", "mov,matroska",
            "-i", "file:" + file, .. wanted, "pipe:1",
        ];
        return Process.Start(new ProcessStartInfo(Program!, arguments)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,
        })!;
    }

    private async Task Read(Process ffmpeg, Func<Stream, int> readHead, CancellationToken end)
    {
        ffmpeg.ErrorDataReceived += (_, line) => Fault ??= line.Data;
        ffmpeg.BeginErrorReadLine();
        await using var output = ffmpeg.StandardOutput.BaseStream;
        int size = readHead(output);
        while (size > 0)
        {
            byte[] piece = ArrayPool<byte>.Shared.Rent(size);
            if (await output.ReadAtLeastAsync(piece.AsMemory(0, size), size, throwOnEndOfStream: false, end) < size)
                break;
            await _pieces.Writer.WriteAsync(piece, end);
        }

        await ffmpeg.WaitForExitAsync(end);
    }
}
