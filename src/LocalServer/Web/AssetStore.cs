using System.Globalization;
using System.IO;

namespace Orrin.LocalServer.Web;

/// <summary>
/// Sends the lists and bundles of an asset store. Clients name bundles by patch and name, and can continue a download in the middle of a
/// file.
/// </summary>
internal sealed class AssetStore(string? folder, Func<string, Stream> open)
{
    private const string Prefix = "/ABVersions/";

    public HttpResponse Send(HttpRequest request)
    {
        if (folder == null || !request.Path.StartsWith(Prefix, StringComparison.Ordinal)
            || Find(request.Path[Prefix.Length..]) is not { } path)
            return HttpResponse.NotFound;
        Stream file = open(path);
        if (StartOf(request) is not { } start)
            return new(200, "application/octet-stream", file);
        if (start < file.Length)
            return new(206, "application/octet-stream", file) { Range = (start, file.Length) };
        file.Dispose();
        return new(416, "text/plain", Stream.Null);
    }

    /// <summary>
    /// The path of a list, or of a bundle, whose file name ends with its patch. Null for files that don't exist or are outside the folder.
    /// </summary>
    private string? Find(string name)
    {
        if (name.Contains('\0'))
            return null;
        string[] parts = name.Split('/', 2);
        string file = parts.Length == 2 && int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out int patch)
            ? $"{parts[1]}.{patch}"
            : name;
        string root = Path.GetFullPath(folder!), path = Path.GetFullPath(Path.Combine(root, file));
        return path.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal) && File.Exists(path) ? path : null;
    }

    private static long? StartOf(HttpRequest request) =>
        request.Headers.GetValueOrDefault("Range") is { } range && range.StartsWith("bytes=", StringComparison.Ordinal)
            && range.EndsWith('-')
        && long.TryParse(range.AsSpan(6, range.Length - 7), NumberStyles.None, CultureInfo.InvariantCulture, out long start) ? start : null;
}
