using System.IO;
using System.Net.Http;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Net.Http;
using HttpClient = System.Net.Http.HttpClient;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>Loads a whole file from the web or the disk. Routines can wait for it.</summary>
public sealed class Fetch : Wait
{
    private const int BlockSize = 1 << 16;
    private const int MaxBytes = 64 << 20;

    private Task _task = Task.CompletedTask;

    private Fetch()
    {
    }

    /// <summary>How long a server may send nothing before the request fails.</summary>
    public static TimeSpan SilenceTimeout { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>Why it failed, or an empty text.</summary>
    public string Error { get; private set; } = "";

    public byte[] Bytes { get; private set; } = [];

    public string Text => Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    public bool IsDone => IsOver;

    protected override bool IsOver
    {
        get
        {
            // Screenshots and tests must not depend on timing.
            if (World.Current.Bundles.WaitsForWorkers)
                _task.Wait();
            return _task.IsCompleted;
        }
    }

    internal static HttpClient Client { get; } = new(new SafeHttpHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    /// <summary>Starts to load a web address or a file.</summary>
    /// <param name="body">Sent as a POST request unless null.</param>
    public static Fetch Start(string address, byte[]? body = null)
    {
        var fetch = new Fetch();
        fetch._task = Task.Run(() => fetch.Run(address, body));
        return fetch;
    }

    /// <summary>Adds a parameter that changes each time, so that caches on the way don't answer.</summary>
    public static string AddCacheBuster(string address) => $"{address}{(address.Contains('?') ? '&' : '?')}x={DateTime.Now.Ticks}";

    internal static bool IsWeb(string address) =>
        address.StartsWith("http://", StringComparison.OrdinalIgnoreCase)
        || address.StartsWith("https://", StringComparison.OrdinalIgnoreCase);

    private static string PathOf(string address) =>
        address.StartsWith("file://", StringComparison.Ordinal) ? new Uri(address).LocalPath : address;

    private async Task Run(string address, byte[]? body)
    {
        try
        {
            Bytes = IsWeb(address)
                ? await Read(address, body).ConfigureAwait(false)
                : await File.ReadAllBytesAsync(PathOf(address)).ConfigureAwait(false);
        }
        catch (OperationCanceledException)
        {
            Error = "no answer in time";
        }
        catch (Exception error)
        {
            Error = error.Message;
        }
    }

    private static async Task<byte[]> Read(string address, byte[]? body)
    {
        using var timeout = new CancellationTokenSource(SilenceTimeout);
        using var request = new HttpRequestMessage(body == null ? HttpMethod.Get : HttpMethod.Post, address);
        if (body != null)
            request.Content = new ByteArrayContent(body);
        using var answer = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, timeout.Token).ConfigureAwait(false);
        answer.EnsureSuccessStatusCode();
        using var stream = await answer.Content.ReadAsStreamAsync(timeout.Token).ConfigureAwait(false);
        using var bytes = new MemoryStream();
        byte[] block = new byte[BlockSize];
        int count;
        while ((count = await stream.ReadAsync(block, timeout.Token).ConfigureAwait(false)) > 0)
        {
            if (bytes.Length + count > MaxBytes)
                throw new InvalidDataException("the answer is too long");
            bytes.Write(block, 0, count);
            timeout.CancelAfter(SilenceTimeout);
        }

        return bytes.ToArray();
    }
}
