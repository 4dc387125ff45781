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
/// Downloads a bundle to the disk. It resumes an earlier attempt and only replaces the old file when the checksum is right. Until then, a
/// marker file lies beside it. Routines can wait for the download.
/// </summary>
internal sealed class FileTransfer : Wait
{
    public const string MarkerSuffix = ".ing";

    private const string PartSuffix = ".tmp";
    private const int BlockSize = 1 << 16;

    /// <summary>The error codes for a full disk: one for Linux and macOS, two for Windows.</summary>
    private static readonly int[] s_diskFullCodes = [28, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    private readonly VersionAssetData _asset;
    private readonly string _address;
    private readonly string _path;
    private readonly CancellationToken _cancellation;
    private readonly Task _task;
    private long _received;

    /// <param name="cancellation">Cancels the download. The received part is kept for the next attempt.</param>
    public FileTransfer(VersionAssetData asset, string address, string path, CancellationToken cancellation)
    {
        (_asset, _address, _path, _cancellation) = (asset, address, path, cancellation);
        _task = Task.Run(Run, CancellationToken.None);
    }

    /// <summary>The bytes on the disk so far.</summary>
    public long Received => Volatile.Read(ref _received);

    public DownloadErrorState Result { get; private set; }

    /// <summary>Why it failed, or an empty text.</summary>
    public string Error { get; private set; } = "";

    protected override bool IsOver => _task.IsCompleted;

    private async Task Run()
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
            File.WriteAllBytes(_path + MarkerSuffix, []);
            long start = File.Exists(_path + PartSuffix) ? new FileInfo(_path + PartSuffix).Length : 0;

            // The part from an earlier attempt may be damaged, so try again from the start.
            if (!await Receive(start).ConfigureAwait(false) && (start == 0 || !await Receive(0).ConfigureAwait(false)))
            {
                File.Delete(_path + PartSuffix);
                throw new InvalidDataException("verfy md5 failed! file:" + _path);
            }

            File.Move(_path + PartSuffix, _path, overwrite: true);
            File.Delete(_path + MarkerSuffix);
        }
        catch (Exception error)
        {
            Error = _asset.Name + (error is OperationCanceledException ? "|Canceled, timeout!" : "|" + error.Message);
            Result = error switch
            {
                IOException when s_diskFullCodes.Contains(error.HResult) => DownloadErrorState.NoDiskSpace,
                UnauthorizedAccessException or InvalidDataException or IOException { InnerException: null } and not HttpIOException =>
                    DownloadErrorState.IOException,
                _ => DownloadErrorState.NetworkException,
            };
        }
    }

    /// <summary>Downloads the file from the given byte on. Returns whether the whole file is right.</summary>
    private async Task<bool> Receive(long start)
    {
        Volatile.Write(ref _received, Math.Min(start, _asset.Size));
        if (start == 0 || start < _asset.Size)
        {
            using var timeout = CancellationTokenSource.CreateLinkedTokenSource(_cancellation);
            timeout.CancelAfter(Fetch.SilenceTimeout);
            using var request = new HttpRequestMessage(HttpMethod.Get, _address) {
                Headers = { Range = start > 0 ? new RangeHeaderValue(start, null) : null } };
            using var answer =
                await Fetch.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, timeout.Token).ConfigureAwait(false);
            if (answer.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable)
                return false;
            answer.EnsureSuccessStatusCode();
            await Write(answer.Content, answer.StatusCode == HttpStatusCode.PartialContent ? start : 0, timeout).ConfigureAwait(false);
        }

        return FileUtils.GetFileMd5(_path + PartSuffix) == _asset.Md5;
    }

    /// <summary>Writes at most the size in the list: an endless answer must not fill the disk.</summary>
    private async Task Write(HttpContent content, long position, CancellationTokenSource timeout)
    {
        using var source = await content.ReadAsStreamAsync(timeout.Token).ConfigureAwait(false);
        using var target = new FileStream(_path + PartSuffix, position > 0 ? FileMode.Append : FileMode.Create,
            FileAccess.Write, FileShare.Read, bufferSize: 0);
        byte[] block = new byte[BlockSize];
        int count;
        while ((count = await source.ReadAsync(block, timeout.Token).ConfigureAwait(false)) > 0 && position + count <= _asset.Size)
        {
            target.Write(block, 0, count);
            Volatile.Write(ref _received, position += count);
            timeout.CancelAfter(Fetch.SilenceTimeout);
        }
    }
}
