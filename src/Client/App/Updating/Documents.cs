using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>Fetches a document that the game can't do without.</summary>
internal static class Documents
{
    /// <summary>
    /// Asks the addresses in turn until one gives a document that can be used. When none does, the player chooses between another round and
    /// leaving.
    /// </summary>
    /// <param name="take">Takes a text over, with the address that gave it; false when it can't be used.</param>
    /// <param name="passesCaches">Also for secure addresses, which may not bear a change.</param>
    /// <param name="isQuiet">Asks nobody: one round, and whatever was there before stays.</param>
    public static IEnumerator<Wait?> Load(
        IReadOnlyList<string> addresses, Func<string, string, bool> take, bool allowsEmpty = false,
        bool passesCaches = false, bool isQuiet = false)
    {
        bool goesOn = true, isNear = !Config.NeedsNetwork;
        while (goesOn)
        {
            foreach (string source in addresses)
            {
                string address = passesCaches || source.StartsWith("http://", StringComparison.Ordinal) ? Fetch.PastCaches(source) : source;
                LogSystem.Log(">> Start Http Request:", address);
                var file = Fetch.Start(address);
                while (!file.IsDone)
                {
                    // A service on this machine answers before the display is ready for another picture.
                    if (isNear)
                        Screen.Hurry();
                    yield return null;
                }
                if (file.Error.Length > 0)
                    LogSystem.LogError("www error: ", address, " what :\n", file.Error);
                else if (file.Bytes.Length == 0 && !allowsEmpty)
                    LogSystem.LogError("www got empty data: ", address);
                else if (take(file.Text, address))
                    yield break;
            }

            if (isQuiet || addresses.Count == 0)
                yield break;
            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("GameDataAnomalies"), stays => goesOn = stays);
        }

        // The player leaves: nothing goes on without its document.
        yield return Wait.Until(static () => false);
    }
}
