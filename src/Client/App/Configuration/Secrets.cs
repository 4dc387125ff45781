using System.Threading.Tasks;
using Orrin.Engine.Platform;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>
/// Passwords that the system keeps for the player. They come and go in the background: a locked keyring asks its user first, and
/// no frame can wait for him.
/// </summary>
internal static class Secrets
{
    private static readonly Dictionary<string, Task<string?>> s_known = [];
    private static Task s_saving = Task.CompletedTask;

    /// <summary>Has secrets fetched that will be read soon.</summary>
    public static void Fetch(params string[] keys)
    {
        foreach (string key in keys)
            s_known.TryAdd(key, Task.Run(() => SecretStore.Read(key)));
    }

    /// <summary>Null when nothing is kept, or hasn't come yet.</summary>
    public static string? Read(string key) =>
        s_known.GetValueOrDefault(key) is { IsCompletedSuccessfully: true } known ? known.Result : null;

    public static void Save(string key, string secret)
    {
        if (Read(key) == secret)
            return;
        s_known[key] = Task.FromResult<string?>(secret);
        s_saving = s_saving.ContinueWith(_ => SecretStore.Save(key, secret), TaskScheduler.Default);
    }
}
