using System.Threading.Tasks;
using Orrin.Engine.Platform;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>
/// Passwords in the <see cref="SecretStore"/>. They are read and saved in the background: a locked keyring asks the user first, which would
/// block a frame.
/// </summary>
internal static class Secrets
{
    private static readonly Dictionary<string, Task<string?>> s_secrets = [];
    private static Task s_saving = Task.CompletedTask;

    /// <summary>Starts to read secrets that will be needed soon.</summary>
    public static void Preload(params string[] keys)
    {
        foreach (string key in keys)
            s_secrets.TryAdd(key, Task.Run(() => SecretStore.Read(key)));
    }

    /// <summary>Null if nothing is saved, or if it hasn't been read yet.</summary>
    public static string? Read(string key) =>
        s_secrets.GetValueOrDefault(key) is { IsCompletedSuccessfully: true } known ? known.Result : null;

    public static void Save(string key, string secret)
    {
        if (Read(key) == secret)
            return;
        s_secrets[key] = Task.FromResult<string?>(secret);
        s_saving = s_saving.ContinueWith(_ => SecretStore.Save(key, secret), TaskScheduler.Default);
    }
}
