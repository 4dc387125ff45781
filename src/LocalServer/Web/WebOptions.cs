using System.IO;
using System.Net;
using System.Security.Cryptography;

namespace Orrin.LocalServer.Web;

/// <summary>How the web side of a local server is set up. As it stands, players sign in with any name and password.</summary>
public sealed record WebOptions
{
    /// <summary>0 takes a free port.</summary>
    public int Port { get; init; }

    /// <summary>How the path of every address begins. Other programs and web pages find the port, but not this.</summary>
    public string Secret { get; init; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Where the list server on this machine answers at the moment; null for one elsewhere.</summary>
    public Func<IPEndPoint>? ListServer { get; init; }

    /// <summary>The list server that players are sent to when there is none here.</summary>
    public (string Host, int Port) RemoteListServer { get; init; }

    public string ServerName { get; init; } = "Willow Valley";

    /// <summary>Players sign in at the account service first, and reach the game server with its token.</summary>
    public bool UsesWebSignIn { get; init; }

    /// <summary>The platform signs players in; they type no account.</summary>
    public bool PlatformSignsIn { get; init; }

    /// <summary>The folder with the asset store's lists and bundles; null without one.</summary>
    public string? AssetFolder { get; init; }

    /// <summary>Opens a file of that folder for sending. Another way to do so can make downloads slow, or break them off.</summary>
    public Func<string, Stream> OpenAsset { get; init; } = File.OpenRead;

    /// <summary>The version that clients update to; "0" leaves them as they are.</summary>
    public string AssetVersion { get; init; } = "0";

    /// <summary>The oldest program that may play; "0" for any.</summary>
    public string AppVersion { get; init; } = "0";

    /// <summary>Where a newer program is to be had.</summary>
    public string AppUrl { get; init; } = "";

    public IReadOnlyList<(string Title, string Text)> Notices { get; init; } = [];

    /// <summary>Hears the order whose receipt was found good, on any thread.</summary>
    public Action<string> Paid { get; init; } = _ => { };

    /// <summary>The folder in which accounts are kept; null forgets them with the service.</summary>
    public string? SaveFolder { get; init; }

    /// <summary>Makes the service slow.</summary>
    public TimeSpan Delay { get; init; }

    /// <summary>Hears what goes wrong, on any thread.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
