namespace Orrin.LocalServer.Login;

/// <summary>Why the server refuses something before the world, as the client knows it.</summary>
internal enum LoginError
{
    RepeatedLogin = 20102,
    QueueFull = 20107,
    LoggedInElsewhere = 20116,
    NameTaken = 21101,
    RoleNotLoaded = 21123,
    RolesNotRead = 21124,
    RoleNotCreated = 21125,
    RoleNotDeleted = 21126,
    WrongPassword = 51002,
}
