using System.IO;
using System.Net;
using System.Net.Http;
using System.Net.Http.Headers;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>
/// A file on its way from the web to the disk. It goes on where an earlier attempt broke off, and replaces nothing before its digest is right.
/// Routines can wait for it.
/// </summary>
internal sealed class FileTransfer : Wait
{
    private const string Part = ".tmp";

    private readonly string _address;
    private readonly string _path;
    private readonly string _digest;
    private volatile bool _isOver;

    private FileTransfer(string address, string path, string digest) => (_address, _path, _digest) = (address, path, digest);

    /// <summary>Why it failed, or an empty text.</summary>
    public string Error { get; private set; } = "";

    /// <summary>It was the disk or the file, not the network.</summary>
    public bool IsFileFault { get; private set; }

    protected override bool IsOver => _isOver;

    /// <param name="digest">The file's MD5 digest in small letters.</param>
    public static FileTransfer Start(string address, string path, string digest)
    {
        var transfer = new FileTransfer(address, path, digest);
        _ = Task.Run(transfer.Run);
        return transfer;
    }

    private async Task Run()
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
            await Receive().ConfigureAwait(false);
            Accept();
        }
        catch (OperationCanceledException)
        {
            Error = "no answer in time";
        }
        catch (Exception error)
        {
            Error = error.Message;
            IsFileFault = error is UnauthorizedAccessException or InvalidDataException or IOException { InnerException: null } and not HttpIOException;
        }

        _isOver = true;
    }

    private async Task Receive()
    {
        long done = File.Exists(_path + Part) ? new FileInfo(_path + Part).Length : 0;
        using var silence = new CancellationTokenSource(Fetch.Patience);
        using var request = new HttpRequestMessage(HttpMethod.Get, _address);
        if (done > 0)
            request.Headers.Range = new RangeHeaderValue(done, null);
        using var answer = await Fetch.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, silence.Token).ConfigureAwait(false);
        // Nothing is left to send: all of it was here already.
        if (answer.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable)
            return;

        answer.EnsureSuccessStatusCode();
        bool goesOn = answer.StatusCode == HttpStatusCode.PartialContent && answer.Content.Headers.ContentRange?.From == done;
        await using var source = await answer.Content.ReadAsStreamAsync(silence.Token).ConfigureAwait(false);
        await using var target = new FileStream(_path + Part, goesOn ? FileMode.Append : FileMode.Create, FileAccess.Write);
        byte[] block = new byte[1 << 16];
        int count;
        while ((count = await source.ReadAsync(block, silence.Token).ConfigureAwait(false)) > 0)
        {
            await target.WriteAsync(block.AsMemory(0, count)).ConfigureAwait(false);
            silence.CancelAfter(Fetch.Patience);
        }
    }

    private void Accept()
    {
        if (FileUtils.GetFileMd5(_path + Part) != _digest)
        {
            File.Delete(_path + Part);
            throw new InvalidDataException("verfy md5 failed! file:" + _path);
        }

        File.Move(_path + Part, _path, overwrite: true);
    }
}
