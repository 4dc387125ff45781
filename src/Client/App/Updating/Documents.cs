using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>Loads the version data and the configuration documents.</summary>
internal static class Documents
{
    /// <summary>Tries the addresses in order until one returns a usable document. If none does, the player can retry or quit.</summary>
    /// <param name="apply">Applies a text, given with its address; false if it can't be used.</param>
    /// <param name="skipsCaches">Bypasses caches for secure addresses as well. Not all of those allow the additional parameter.</param>
    /// <param name="isQuiet">Tries each address once without asking the player. After a failure nothing changes.</param>
    public static IEnumerator<Wait?> Load(
        IReadOnlyList<string> addresses, Func<string, string, bool> apply, bool allowsEmpty = false,
        bool skipsCaches = false, bool isQuiet = false)
    {
        bool retries = true, isLocal = !Config.NeedsNetwork;
        while (retries)
        {
            foreach (string source in addresses)
            {
                string address =
                    skipsCaches || source.StartsWith("http://", StringComparison.Ordinal) ? Fetch.AddCacheBuster(source) : source;
                LogSystem.Log(">> Start Http Request:", address);
                var file = Fetch.Start(address);
                while (!file.IsDone)
                {
                    // A service on this machine answers within a frame, so don't wait for the display.
                    if (isLocal)
                        Screen.Hurry();
                    yield return null;
                }
                if (file.Error.Length > 0)
                    LogSystem.LogError("www error: ", address, " what :\n", file.Error);
                else if (file.Bytes.Length == 0 && !allowsEmpty)
                    LogSystem.LogError("www got empty data: ", address);
                else if (apply(file.Text, address))
                    yield break;
            }

            if (isQuiet || addresses.Count == 0)
                yield break;
            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("GameDataAnomalies"), stays => retries = stays);
        }

        // The player quits: wait until the game ends.
        yield return Wait.Until(static () => false);
    }
}
