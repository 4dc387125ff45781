using System.IO;
using System.Net;
using System.Net.Http;
using System.Net.Http.Headers;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.Resources;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>
/// A bundle on its way from the web to the disk. It goes on where an earlier attempt broke off, and replaces nothing before its digest is
/// right. Until then a marker lies beside its place. Routines can wait for it.
/// </summary>
internal sealed class FileTransfer : Wait
{
    public const string Marker = ".ing";

    private const string Part = ".tmp";
    private const int BlockSize = 1 << 16;

    /// <summary>How Linux and macOS, and in two ways Windows, say that a disk is full.</summary>
    private static readonly int[] s_diskFull = [28, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    private readonly VersionAssetData _asset;
    private readonly string _address;
    private readonly string _path;
    private readonly CancellationToken _end;
    private readonly Task _work;
    private long _received;

    /// <param name="end">Breaks it off; what has come stays for the next attempt.</param>
    public FileTransfer(VersionAssetData asset, string address, string path, CancellationToken end)
    {
        (_asset, _address, _path, _end) = (asset, address, path, end);
        _work = Task.Run(Run, CancellationToken.None);
    }

    /// <summary>Bytes that are on the disk so far.</summary>
    public long Received => Volatile.Read(ref _received);

    public DownloadErrorState Result { get; private set; }

    /// <summary>Why it failed, or an empty text.</summary>
    public string Error { get; private set; } = "";

    protected override bool IsOver => _work.IsCompleted;

    private async Task Run()
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
            File.WriteAllBytes(_path + Marker, []);
            long start = File.Exists(_path + Part) ? new FileInfo(_path + Part).Length : 0;

            // What was left from before may be the damaged half.
            if (!await Receive(start).ConfigureAwait(false) && (start == 0 || !await Receive(0).ConfigureAwait(false)))
            {
                File.Delete(_path + Part);
                throw new InvalidDataException("verfy md5 failed! file:" + _path);
            }

            File.Move(_path + Part, _path, overwrite: true);
            File.Delete(_path + Marker);
        }
        catch (Exception error)
        {
            Error = _asset.Name + (error is OperationCanceledException ? "|Canceled, timeout!" : "|" + error.Message);
            Result = error switch
            {
                IOException when s_diskFull.Contains(error.HResult) => DownloadErrorState.NoDiskSpace,
                UnauthorizedAccessException or InvalidDataException or IOException { InnerException: null } and not HttpIOException =>
                    DownloadErrorState.IOException,
                _ => DownloadErrorState.NetworkException,
            };
        }
    }

    /// <summary>Fetches what follows the given byte, and tells whether the whole is right then.</summary>
    private async Task<bool> Receive(long start)
    {
        Volatile.Write(ref _received, Math.Min(start, _asset.Size));
        if (start == 0 || start < _asset.Size)
        {
            using var silence = CancellationTokenSource.CreateLinkedTokenSource(_end);
            silence.CancelAfter(Fetch.Patience);
            using var request = new HttpRequestMessage(HttpMethod.Get, _address) {
                Headers = { Range = start > 0 ? new RangeHeaderValue(start, null) : null } };
            using var answer =
                await Fetch.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, silence.Token).ConfigureAwait(false);
            if (answer.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable)
                return false;
            answer.EnsureSuccessStatusCode();
            await Write(answer.Content, answer.StatusCode == HttpStatusCode.PartialContent ? start : 0, silence).ConfigureAwait(false);
        }

        return FileUtils.GetFileMd5(_path + Part) == _asset.Md5;
    }

    /// <summary>Never more than the list has announced: a server that doesn't stop must not fill the disk.</summary>
    private async Task Write(HttpContent content, long place, CancellationTokenSource silence)
    {
        using var source = await content.ReadAsStreamAsync(silence.Token).ConfigureAwait(false);
        using var target = new FileStream(_path + Part, place > 0 ? FileMode.Append : FileMode.Create,
            FileAccess.Write, FileShare.Read, bufferSize: 0);
        byte[] block = new byte[BlockSize];
        int count;
        while ((count = await source.ReadAsync(block, silence.Token).ConfigureAwait(false)) > 0 && place + count <= _asset.Size)
        {
            target.Write(block, 0, count);
            Volatile.Write(ref _received, place += count);
            silence.CancelAfter(Fetch.Patience);
        }
    }
}
