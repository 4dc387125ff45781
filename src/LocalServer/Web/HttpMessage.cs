using System.IO;
using System.Linq;
using System.Net;
using System.Text;
using System.Text.Json;

namespace Orrin.LocalServer.Web;

/// <param name="Path">Without the query.</param>
internal sealed record HttpRequest(string Method, string Path, Dictionary<string, string> Headers, byte[] Body)
{
    /// <summary>The fields of a posted form.</summary>
    public Dictionary<string, string> Form => Encoding.UTF8.GetString(Body)
        .Split('&', StringSplitOptions.RemoveEmptyEntries)
        .Select(pair => pair.Split('=', 2))
        .GroupBy(pair => WebUtility.UrlDecode(pair[0]), pair => pair.Length > 1 ? WebUtility.UrlDecode(pair[1]) : "")
        .ToDictionary(pair => pair.Key, pair => pair.First());
}

/// <summary>A response. Its body may be a file, which is sent in pieces.</summary>
internal sealed record HttpResponse(int Status, string Type, Stream Body)
{
    public static HttpResponse NotFound => new(404, "text/plain", Stream.Null);

    /// <summary>Where sending begins, and the total length, if only the end is sent.</summary>
    public (long Start, long Length)? Range { get; init; }

    /// <summary>A page for a player's browser. The body is markup.</summary>
    public static HttpResponse Html(string title, string body) =>
        new(200, "text/html; charset=utf-8", new MemoryStream(Encoding.UTF8.GetBytes(
            $"<!DOCTYPE html><meta charset=\"utf-8\"><meta name=\"viewport\" content=\"width=device-width\"><title>{title}</title><h1>{title}</h1>{body}")));

    public static HttpResponse Json(object content) =>
        new(200, "application/json", new MemoryStream(JsonSerializer.SerializeToUtf8Bytes(content)));
}
