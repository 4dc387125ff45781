using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;

namespace Orrin.LocalServer.Web;

/// <summary>Signs players in, and gives them the token for the game server. The first use of a name sets its password.</summary>
internal sealed class AccountService(string? folder, Action<string> log) : IDisposable
{
    private const string Succeeded = "10000";
    private const string NameTaken = "101001";
    private const string WrongPassword = "101003";
    private const string InvalidName = "101009";
    private const string SaveName = "sign-in";

    /// <summary>Keeps the accounts of names apart from those of devices.</summary>
    private const string NamePrefix = "web:";

    /// <summary>Leaves room for the prefix.</summary>
    private const int MaxNameLength = ConnectionListener.MaxNameLength - 4;

    private readonly Lock _lock = new();
    private readonly SaveFile _saves = new(folder, SaveName, log);

    /// <summary>
    /// The saved data, loaded at the first use. Throws while another program has locked the file. Starting with a new key instead would
    /// lock all players out of their accounts.
    /// </summary>
    private SavedData Data
    {
        get
        {
            lock (_lock)
            {
                if (field is not null)
                    return field;
                _saves.Load("key", SaveName);
                byte[]? key = null;
                _saves.Read<byte[]>("key", saved => key = saved);
                _saves.Read<SavedData>(SaveName, saved => field = saved);
                field = new(key ?? field?.Key ?? RandomNumberGenerator.GetBytes(32), field?.Secrets ?? []);
                _saves.Write((SaveName, field));
                return field;
            }
        }
    }

    /// <summary>The key creates the tokens, and the passwords of guests, who never see them.</summary>
    private sealed record SavedData(byte[] Key, Dictionary<string, PasswordHash> Secrets);

    public HttpResponse SignIn(HttpRequest request)
    {
        var form = request.Form;
        if (form.TryGetValue("thirdId", out string? device))
            return form.GetValueOrDefault("thirdToken") == Sign("device:" + device) ? Accept("device:" + device) : Refuse();
        string name = form.GetValueOrDefault("username", ""), password = form.GetValueOrDefault("password", "");
        return name.Length is > 0 and <= MaxNameLength && password.Length > 0 && CheckPassword(name, password)
            ? Accept(NamePrefix + name)
            : Refuse();
    }

    /// <summary>Creates an account. Also succeeds if it exists already with this password.</summary>
    public HttpResponse Register(HttpRequest request)
    {
        var form = request.Form;
        string name = form.GetValueOrDefault("account", ""), password = form.GetValueOrDefault("password", "");
        return HttpResponse.Json(new
        {
            code = name.Length is 0 or > MaxNameLength ? InvalidName
                : password.Length > 0 && CheckPassword(name, password) ? Succeeded
                : NameTaken,
        });
    }

    /// <summary>The guest account of a device. It stays the same as long as the key does.</summary>
    public HttpResponse WelcomeGuest(HttpRequest request)
    {
        string device = request.Headers.GetValueOrDefault("X-QV-Id", "");
        if (device.Length == 0)
            return Refuse();
        // If the key is lost, the guest gets a new name, too. The game server may still know the old name, and would refuse it with a token
        // from the new key.
        string name = $"guest-{Sign("name:" + device)[..12]}";
        return HttpResponse.Json(new { code = Succeeded, obj = new { acc = name, pwd = Sign("guest:" + device) } });
    }

    /// <summary>Signs a device in, as an external sign-in service would do.</summary>
    public HttpResponse SignInDevice(HttpRequest request)
    {
        string device = request.Form.GetValueOrDefault("device", "");
        return device.Length == 0 ? HttpResponse.NotFound : HttpResponse.Json(new { uid = device, token = Sign("device:" + device) });
    }

    public void Dispose() => _saves.Dispose();

    private bool CheckPassword(string name, string password)
    {
        lock (_lock)
        {
            // Another game on this machine may have added the name. If the file is damaged, the name counts as new.
            SavedData data = Data;
            if (!data.Secrets.ContainsKey(name))
            {
                _saves.Load();
                _saves.Read<SavedData>(SaveName, saved => saved.Secrets.ToList().ForEach(known => data.Secrets[known.Key] = known.Value));
            }
            if (data.Secrets.TryGetValue(name, out PasswordHash? secret))
                return secret.Matches(password);
            data.Secrets.Add(name, PasswordHash.Of(password, _saves.IsWritable));
            _saves.Write((SaveName, data));
            return true;
        }
    }

    private HttpResponse Accept(string account) =>
        HttpResponse.Json(new { code = Succeeded, obj = new { accountId = account, token = Sign(account) } });

    private static HttpResponse Refuse() => HttpResponse.Json(new { code = WrongPassword });

    private string Sign(string text) => Convert.ToHexStringLower(HMACSHA256.HashData(Data.Key, Encoding.UTF8.GetBytes(text)));
}
