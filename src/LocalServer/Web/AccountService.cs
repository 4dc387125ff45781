using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;

namespace Orrin.LocalServer.Web;

/// <summary>
/// Signs players in, and gives them the token with which the game server knows them. Whoever signs in first under a name sets its password.
/// </summary>
internal sealed class AccountService(string? folder, Action<string> log) : IDisposable
{
    private const string Succeeded = "10000";
    private const string NameTaken = "101001";
    private const string WrongPassword = "101003";
    private const string NoSuchName = "101009";
    private const string Saved = "sign-in";

    /// <summary>What the game server reads before a name that was typed here. It takes both together as the account's.</summary>
    private const string Typed = "web:";
    private const int LongestName = ConnectionListener.MaxNameLength - 4;

    private readonly Lock _turn = new();
    private readonly SaveFile _saves = new(folder, Saved, log);

    /// <summary>
    /// With another key, no account would open any more: so nobody is answered while another program holds what is saved.
    /// </summary>
    private Memory Known
    {
        get
        {
            lock (_turn)
            {
                if (field is not null)
                    return field;
                _saves.Load("key", Saved);
                byte[]? key = null;
                _saves.Read<byte[]>("key", saved => key = saved);
                _saves.Read<Memory>(Saved, saved => field = saved);
                field = new(key ?? field?.Key ?? RandomNumberGenerator.GetBytes(32), field?.Secrets ?? []);
                _saves.Write((Saved, field));
                return field;
            }
        }
    }

    /// <summary>The key makes the tokens, and the passwords of guests, who never see them.</summary>
    private sealed record Memory(byte[] Key, Dictionary<string, PasswordHash> Secrets);

    public HttpAnswer SignIn(HttpRequest request)
    {
        var form = request.Form;
        if (form.TryGetValue("thirdId", out string? outside))
            return form.GetValueOrDefault("thirdToken") == Sign("device:" + outside) ? Accept("device:" + outside) : Refuse();
        string name = form.GetValueOrDefault("username", ""), password = form.GetValueOrDefault("password", "");
        return name.Length is > 0 and <= LongestName && password.Length > 0 && Knows(name, password)
            ? Accept(Typed + name)
            : Refuse();
    }

    /// <summary>Makes an account, unless somebody else has the name.</summary>
    public HttpAnswer Register(HttpRequest request)
    {
        var form = request.Form;
        string name = form.GetValueOrDefault("account", ""), password = form.GetValueOrDefault("password", "");
        return HttpAnswer.Json(new
        {
            code = name.Length is 0 or > LongestName ? NoSuchName
                : password.Length > 0 && Knows(name, password) ? Succeeded
                : NameTaken,
        });
    }

    /// <summary>The account of a device whose player need know nothing of it: made at the first time, and the same ever after.</summary>
    public HttpAnswer WelcomeGuest(HttpRequest request)
    {
        string device = request.Headers.GetValueOrDefault("X-QV-Id", "");
        if (device.Length == 0)
            return Refuse();
        // Name and password last equally long: a game server that outlives this service would refuse the old name with a new password.
        string name = $"guest-{Sign("name:" + device)[..12]}";
        return HttpAnswer.Json(new { code = Succeeded, obj = new { acc = name, pwd = Sign("guest:" + device) } });
    }

    /// <summary>Signs a device in, as an outside service does that knows its player already.</summary>
    public HttpAnswer SignInDevice(HttpRequest request)
    {
        string device = request.Form.GetValueOrDefault("device", "");
        return device.Length == 0 ? HttpAnswer.NotFound : HttpAnswer.Json(new { uid = device, token = Sign("device:" + device) });
    }

    public void Dispose() => _saves.Dispose();

    private bool Knows(string name, string password)
    {
        lock (_turn)
        {
            // Another game on this machine may have learned of him. While nobody can read the file, nobody is locked out.
            Memory memory = Known;
            if (!memory.Secrets.ContainsKey(name))
            {
                _saves.Load();
                _saves.Read<Memory>(Saved, saved => saved.Secrets.ToList().ForEach(known => memory.Secrets[known.Key] = known.Value));
            }
            if (memory.Secrets.TryGetValue(name, out PasswordHash? secret))
                return secret.Matches(password);
            memory.Secrets.Add(name, PasswordHash.Of(password, _saves.IsWritable));
            _saves.Write((Saved, memory));
            return true;
        }
    }

    private HttpAnswer Accept(string account) =>
        HttpAnswer.Json(new { code = Succeeded, obj = new { accountId = account, token = Sign(account) } });

    private static HttpAnswer Refuse() => HttpAnswer.Json(new { code = WrongPassword });

    private string Sign(string text) => Convert.ToHexStringLower(HMACSHA256.HashData(Known.Key, Encoding.UTF8.GetBytes(text)));
}
