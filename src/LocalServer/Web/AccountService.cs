using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Threading;

namespace Orrin.LocalServer.Web;

/// <summary>
/// Signs players in, and gives them the token with which the game server knows them. Whoever signs in first under a name sets its password.
/// </summary>
internal sealed class AccountService
{
    private const string Succeeded = "10000";
    private const string WrongPassword = "101003";

    private readonly byte[] key = RandomNumberGenerator.GetBytes(32);
    private readonly ConcurrentDictionary<string, string> proofs = [];
    private int guests;

    public HttpAnswer SignIn(HttpRequest request)
    {
        var form = request.Form;
        if (form.TryGetValue("thirdId", out string? outside))
            return form.GetValueOrDefault("thirdToken") == Sign("device:" + outside) ? Accept("device:" + outside) : Refuse();
        string name = form.GetValueOrDefault("username", ""), password = form.GetValueOrDefault("password", "");
        string proof = Sign($"{name}\n{password}");
        return name.Length > 0 && password.Length > 0 && proofs.GetOrAdd(name, proof) == proof ? Accept("web:" + name) : Refuse();
    }

    /// <summary>Makes an account of which its player need know nothing.</summary>
    public HttpAnswer MakeGuest() => HttpAnswer.Json(new
    {
        code = Succeeded,
        obj = new { acc = $"guest{Interlocked.Increment(ref guests)}-{RandomNumberGenerator.GetHexString(4, lowercase: true)}", pwd = RandomNumberGenerator.GetHexString(16, lowercase: true) },
    });

    /// <summary>Signs a device in, as an outside service does that knows its player already.</summary>
    public HttpAnswer SignInDevice(HttpRequest request)
    {
        string device = request.Form.GetValueOrDefault("device", "");
        return device.Length == 0 ? HttpAnswer.NotFound : HttpAnswer.Json(new { uid = device, token = Sign("device:" + device) });
    }

    private HttpAnswer Accept(string account) => HttpAnswer.Json(new { code = Succeeded, obj = new { accountId = account, token = Sign(account) } });

    private static HttpAnswer Refuse() => HttpAnswer.Json(new { code = WrongPassword });

    private string Sign(string text) => Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text)));
}
