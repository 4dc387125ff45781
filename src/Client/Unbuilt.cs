using System.IO;
using System.Runtime.CompilerServices;

namespace Orrin.Client;

/// <summary>
/// Marks a member whose feature is still to come: it answers what lets the caller go on, and says so once in the log.
/// </summary>
public static class Unbuilt
{
    private static readonly HashSet<(string, string)> Told = [];

    /// <summary>Notes the calling member as unbuilt and gives <paramref name="value"/> back.</summary>
    [OverloadResolutionPriority(1)] // keeps Here("text") from naming the member instead
    public static T Here<T>(T value, [CallerMemberName] string member = "", [CallerFilePath] string file = "")
    {
        Here(member: member, file: file);
        return value;
    }

    /// <summary>Notes the calling member as unbuilt, and keeps the blocks of a window out of sight that it is going to fill.</summary>
    public static void Here(Node[] hiding, [CallerMemberName] string member = "", [CallerFilePath] string file = "")
    {
        Here(member: member, file: file);

        // Not by their active flags, which others set as if the feature were there.
        foreach (var block in hiding)
        {
            var veil = block.GetOrAddComponent<OpacityGroup>();
            (veil.Opacity, veil.Touchable) = (0, false);
            block.GetOrAddComponent<Sizing>().IsIgnored = true;
        }
    }

    /// <summary>Notes the calling member as unbuilt, and says so to a player whose press has led to it.</summary>
    public static void HereForPress([CallerMemberName] string member = "", [CallerFilePath] string file = "")
    {
        Here(member: member, file: file);
        UIManager.TellUnopened();
    }

    /// <summary>Notes the calling member as unbuilt.</summary>
    public static void Here([CallerMemberName] string member = "", [CallerFilePath] string file = "")
    {
        lock (Told)
        {
            if (!Told.Add((file, member)))
                return;
        }
        LogSystem.Log("Not built yet: ", Path.GetFileNameWithoutExtension(file), ".", member);
    }
}
