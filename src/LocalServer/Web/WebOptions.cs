using System.IO;
using System.Net;
using System.Security.Cryptography;

namespace Orrin.LocalServer.Web;

public sealed record WebOptions
{
    /// <summary>0 chooses a free port.</summary>
    public int Port { get; init; }

    /// <summary>The first part of the path of every address. Other programs and web pages can find the port, but not this.</summary>
    public string Secret { get; init; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Returns the current address of the list server on this machine; null if it is elsewhere.</summary>
    public Func<IPEndPoint>? ListServer { get; init; }

    /// <summary>The list server for players if there is none on this machine.</summary>
    public (string Host, int Port) RemoteListServer { get; init; }

    public string ServerName { get; init; } = "Willow Valley";

    /// <summary>Whether players sign in at the account service first, and at the game server with its token.</summary>
    public bool UsesWebSignIn { get; init; }

    /// <summary>Whether the platform signs players in, so that they type no account.</summary>
    public bool PlatformSignsIn { get; init; }

    /// <summary>The folder with the asset store's lists and bundles; null without one.</summary>
    public string? AssetFolder { get; init; }

    /// <summary>Opens a file of that folder for sending. Can be replaced to make downloads slow, or to break them off.</summary>
    public Func<string, Stream> OpenAsset { get; init; } = File.OpenRead;

    /// <summary>The version that clients update to; "0" leaves them as they are.</summary>
    public string AssetVersion { get; init; } = "0";

    /// <summary>The oldest version of the program that may play; "0" for any.</summary>
    public string AppVersion { get; init; } = "0";

    /// <summary>The address at which a newer version of the program is available.</summary>
    public string AppUrl { get; init; } = "";

    public IReadOnlyList<(string Title, string Text)> Notices { get; init; } = [];

    /// <summary>Called with the id of an order whose receipt was valid, on any thread.</summary>
    public Action<string> Paid { get; init; } = _ => { };

    /// <summary>The folder in which accounts are saved; null saves nothing.</summary>
    public string? SaveFolder { get; init; }

    /// <summary>Delays each response.</summary>
    public TimeSpan Delay { get; init; }

    /// <summary>Called with messages about errors, on any thread.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
