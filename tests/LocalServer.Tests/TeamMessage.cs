namespace Orrin.LocalServer.Tests;

/// <summary>Messages about teams, from clients and from the server.</summary>
internal enum TeamMessage
{
    Create = 1,
    Kick = 2,
    Dismiss = 3,
    Leave = 4,
    ChangeLeader = 5,
    AcceptAll = 12,
    Info = 13,
    Levels = 15,
    Match = 17,
    GoToLeader = 20,
    Requested = 22,
}

/// <summary>The kinds of requests between players that lead to a team.</summary>
internal enum TeamRequest { Join = 1, Invite = 2 }
